#include "tools/driver/Starts.h"

#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/GameServices.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/fader/ScreenFader.h"
#include "framework/input/DefaultInputBlocker.h"
#include "master/text/Localize.h"
#include "master/text/TipMaster.h"
#include "tools/driver/Driver.h"

namespace {
/// As much of a game as windows need to show their words.
class TextServices : public GameServices {
public:
  std::string Text(std::string_view key, std::string_view absent) const override {
    return Localize::Get(std::string(key), absent);
  }
  std::string Tip(std::string_view) const override { return Localize::GetDesc(TipMaster::Get(1)); }
};

template <class T>
Handle<T> KeepOnScreen(const std::string& prefab) {
  return Prefab::Load("Prefab/" + prefab)->CopyTo(Scenes::Permanent()->Top())->Get<T>();
}
}  // namespace

void Starts::Windows(Driver& driver) {
  if (!Files::Exists(Files::DataFolder() + "/Master")) TemporaryHome::UseBuiltTables();
  GameServices::Set(New<TextServices>());
  driver.AtClose([] {
    App::Services() = {};
    GameServices::Set(nullptr);
  });

  App::Slots& app = App::Services();
  app.BuiltinLoader = New<ResourcesAssetLoader>();
  if (!app.Loader) app.Loader = app.BuiltinLoader;
  app.InputBlocker = KeepOnScreen<DefaultInputBlocker>("DefaultInputBlocker");
  app.ScreenFader = KeepOnScreen<ScreenFader>("ScreenFader");
  app.Popup = New<PopupManager>();
  driver.Await(app.Popup->InitailzeAsync(app.Loader));
}

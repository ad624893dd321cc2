#pragma once
#include "Folder.h"
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/TouchArea.h"
#include "framework/Framework.h"
#include "framework/GameServices.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/popup/PopupManager.h"
#include "framework/popup/PopupPlain.h"

/// The windows of the game on a screen of 1080 × 1920 pixels; keeps the sounds that are played.
struct PopupTest : InterfaceTest {
  struct Services : GameServices {
    mutable std::vector<std::string> Sounds;
    std::string Text(std::string_view key, std::string_view absent) const override {
      return key == "SYSTEM_POPUP_CONFIRM" ? "OK" : key == "SYSTEM_POPUP_CLOSE" ? "Close" : std::string(absent);
    }
    void PlaySound(std::string_view name) const override { Sounds.emplace_back(name); }
  };
  Ref<Services> services = New<Services>();
  Ref<PopupManager> popups = New<PopupManager>();
  Handle<Node> blocker;
  std::string content = Files::PackageFolder();
  // Empty until the first AddPrefab(); later calls write into the same copy.
  std::optional<Folder> ownContent;

  PopupTest() {
    Framework::RegisterTypes();
    GameServices::Set(services);
    popups->InitailzeAsync(New<ResourcesAssetLoader>()).Forget();
    blocker = Prefab::Load("Prefab/DefaultInputBlocker")->CopyTo(Scenes::Permanent()->Top());
  }
  ~PopupTest() override {
    GameServices::Set(nullptr);
    Files::SetPackageFolder(content);
    if (ownContent) Prefab::ClearCache();
  }

  /// Adds a prefab to a copy of the app's content.
  void AddPrefab(const char* name, const char* xml) {
    if (!ownContent) {
      ownContent.emplace();
      for (auto folder : {"Prefab", "Animation", "SpriteTable", "Styles.xml"}) {
        ASSERT_TRUE(Files::Copy(content + "/" + folder, *ownContent / folder));
      }
      Files::SetPackageFolder(*ownContent / "");
    }
    ASSERT_TRUE(Files::Write(*ownContent / name, xml));
    // A prefab that was loaded before under this name would otherwise hide the new file.
    Prefab::ClearCache();
  }

  /// Built-in prefabs are there at once.
  Handle<PopupPlain> Create() {
    // Stays an empty handle if the creation doesn't finish within the call.
    Handle<PopupPlain> popup;
    ::Run([&]() -> Task<> { popup = co_await popups->CreateAsync<PopupPlain>(); }).Forget();
    return popup;
  }

  static Vec2 Middle(const Box& box) {
    // Corners 0 and 2 are opposite: (0, 0) and (100, 40) give (50, 20).
    auto corners = box.Corners();
    return Vec2(corners[0] + corners[2]) / 2.0f;
  }
  void Tap(const Handle<Button>& button) { Pointer::Tap(Middle(*button->Get<Box>())); }
  void TapOutside() { Pointer::Tap({540, 30}); }
  // Counts the direct children of the root, windows or not.
  size_t Frames() { return popups->ContentsRoot().GetNode().Children().size(); }
  using InterfaceTest::Frames;
  /// Until every movement is over, and taps count again.
  void Rest() { Frames(14, 0.05); }
};

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/data/social/DataChat.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "engine/scene/Prefab.h"
#include "master/define/E_Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/chat/ChatBlockPopup.h"
#include "ui/chat/ChatView.h"
#include "ui/main/PanelManager.h"

namespace {
Handle<ChatView> ShowChat(Driver& game) {
  auto database = App::Firebase()->Database();
  App::Chat()->Initialize(database, database->GetCollection("chat").Child("Eng"));
  auto view = Prefab::Load("Prefab/Piece/ChatBox")->CopyTo(PanelManager::Instance()->GetNode())->Get<ChatView>();
  game.Await(view->InitializeAsync(App::ChatSelector()->Chats()));
  return view;
}

void SayInChat(Driver& game, const std::string& line) {
  const size_t before = App::Chat()->Messages().size();
  game.WaitUntil([&] { return App::Chat()->SendChat(line); });
  game.WaitUntil([&] { return App::Chat()->Messages().size() > before; });
  game.Wait(0.5);
}

List<Ref<ChatBlockUserEntity>> BlockedPlayers() {
  return List<std::string>{"Loudmouth", "금화장수", "おしゃべり"}.Select([](const std::string& nick) {
    auto user = New<ChatBlockUserEntity>();
    user->Nick = user->Uid = nick;
    return user;
  });
}
}  // namespace

void AddChatShows(Gallery& gallery) {
  gallery.Add("ChatView-Strip", [](Driver& game) {
    ShowChat(game);
    SayInChat(game, "Anyone up for a raid?");
  });
  gallery.Add("ChatView", [](Driver& game) {
    ShowChat(game);
    game.Tap("openChat");
    SayInChat(game, "Anyone up for a raid?");
    App::Chat()->AddSystemChatByLocal(E_LocalizeForFixed::ChatServerMaintenanceCountDown, "30", DataChat::Gm);
    SayInChat(game, "The goblin king hits hard, so step out of the red circles.");
  });
  gallery.Add("ChatView-Empty", [](Driver& game) {
    ShowChat(game);
    game.Tap("openChat");
  });
  gallery.Add("ChatBlockPopup", [](Driver& game) { game.Open<ChatBlockPopup>(BlockedPlayers()); });
  gallery.Add("ChatBlockPopup-Empty",
              [](Driver& game) { game.Open<ChatBlockPopup>(List<Ref<ChatBlockUserEntity>>()); });
}

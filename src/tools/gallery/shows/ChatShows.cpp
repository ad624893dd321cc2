/*
 * Registers the chat and block list shows. Messages are put straight into the chat manager, then a
 * chat box is copied below the panel manager and initialised with the chats. The shows differ in
 * whether FillChat runs before ShowChat and whether the chat is then opened by a tap.
 */
#include "base/App.h"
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
void ShowChat(Driver& game) {
  // The box is made here from its prefab and has to be initialised before it can be tapped.
  auto view = Prefab::Load("Prefab/Piece/ChatBox")->CopyTo(PanelManager::Instance()->GetNode())->Get<ChatView>();
  game.Await(view->InitializeAsync(App::ChatSelector()->Chats()));
  game.Wait(0.5);
}

// The nick serves as user id too, so lines with the same nick come from the same user.
void PutIntoChat(const std::string& nick, int32_t heroId, const std::string& words) {
  auto line = New<DataChat::DTO>();
  line->uid = line->nick = nick;
  line->t_id = heroId;
  line->msg = words;
  App::Chat()->Messages().Add(New<DataChat>(line));
}

// Mixes scripts, hero ids and lengths, with a system message between the players' lines.
void FillChat() {
  PutIntoChat("Bramble", 21, "Anyone up for a raid?");
  PutIntoChat("달토끼", 31, "저요! 금방 갈게요.");
  App::Chat()->AddSystemChatByLocal(E_LocalizeForFixed::ChatServerMaintenanceCountDown, "30", DataChat::Gm);
  PutIntoChat("Thistledown", 41, "The goblin king hits hard, so step out of the red circles.");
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
    FillChat();
    ShowChat(game);
  });
  // Differs from the strip by the last tap alone.
  gallery.Add("ChatView", [](Driver& game) {
    FillChat();
    ShowChat(game);
    game.Tap("openChat");
  });
  gallery.Add("ChatView-Empty", [](Driver& game) {
    ShowChat(game);
    game.Tap("openChat");
  });
  gallery.Add("ChatBlockPopup", [](Driver& game) { game.Open<ChatBlockPopup>(BlockedPlayers()); });
  // The list is empty but still passed, so the popup shows what it has for no blocked players.
  gallery.Add("ChatBlockPopup-Empty",
              [](Driver& game) { game.Open<ChatBlockPopup>(List<Ref<ChatBlockUserEntity>>()); });
}

/*
 * Checks the chat box in two surroundings: with an OnlinePlayer, where lines pass through a server
 * and time moves only as the test plays it, and in a running game, where the box is tapped and
 * typed into. MakeChatBox only places a box; InitializeAsync has to follow and ties it to one or
 * more channels. LineOf makes lines to feed in, and SendersIn tells whose lines the list holds, in
 * their order.
 */
#include <gmock/gmock.h>

#include "TestGame.h"
#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/data/social/DataChat.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "engine/core/FrameLoop.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/InputField.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "services/Client.h"
#include "ui/chat/ChatView.h"
#include "ui/chat/ChatViewList.h"
#include "ui/equipment/EquipActions.h"
#include "ui/main/PanelManager.h"

namespace {
Handle<ChatView> MakeChatBox() {
  return Prefab::Load("Prefab/Piece/ChatBox")->CopyTo(PanelManager::Instance()->GetNode())->Get<ChatView>();
}

Ref<DataChat> LineOf(const std::string& sender, int64_t time, const std::string& words = "Hello") {
  auto line = New<DataChat::DTO>();
  // The sender's name serves as the id too, so tests can recognise a line by its OpenId.
  line->uid = line->nick = sender;
  line->msg = words;
  line->ts = time;
  return New<DataChat>(line);
}

std::vector<std::string> SendersIn(const Handle<ChatView>& view) {
  return view->GetNode()
      .GetBelow<ChatViewList>(true)
      ->DataList()
      .Select([](auto& entry) { return entry.Data->OpenId(); })
      .Items();
}
}  // namespace

TEST(ChatView, SendsOnlyWhatMayBeSaidAndKeepsTheRest) {
  OnlinePlayer player{{.session = true}};
  App::Chat()->Initialize(player.Db(), player.Db()->GetCollection("chat/Eng"));
  auto view = MakeChatBox();
  player.Run(view->InitializeAsync(App::Chat()));
  auto input = view->GetNode().GetBelow<InputField>(true);
  // Sends the words and tells whether they were refused: a line that goes out empties the field, a
  // refused one stays to be edited.
  auto staysInInput = [&](const std::string& words) {
    input->SetText(words);
    player.Run(view->SendAsync(words));
    return input->GetText() == words;
  };

  EXPECT_TRUE(staysInInput("too early"));
  EXPECT_THAT(player.Dialogs.back(), testing::HasSubstr("1-3"));
  // A record of this height opens the chat; the attempt before it was refused with a hint at 1-3.
  player.User()->Saved().BestRecordWorld = 1;
  player.User()->Saved().BestRecordStageIndex = 4;
  EXPECT_TRUE(staysInInput("fuck"));
  EXPECT_TRUE(staysInInput("   "));
  // Goes through right after two refusals, so refused lines don't count towards the pause between
  // lines. The next one, with no time in between, comes too fast.
  EXPECT_FALSE(staysInInput("hello"));
  EXPECT_TRUE(staysInInput("too fast"));
  player.Play(1);
  EXPECT_THAT(SendersIn(view), testing::ElementsAre(player.User()->OpenId()));
}

TEST(ChatView, ALineThatDoesNotArriveComesBackToItsSender) {
  OnlinePlayer player{{.session = true}};
  player.User()->Saved().BestRecordWorld = 1;
  player.User()->Saved().BestRecordStageIndex = 4;
  App::Chat()->Initialize(player.Db(), player.Db()->GetCollection("chat/Eng"));
  auto view = MakeChatBox();
  player.Run(view->InitializeAsync(App::Chat()));
  auto input = view->GetNode().GetBelow<InputField>(true);
  input->SetText("hello");
  // The connection is made first and lost only now, so the failure hits the sending itself. The
  // field empties at once and gets its words back when the dialog tells of the failure.
  player.StopServer();
  player.Run(view->SendAsync("hello"));
  EXPECT_EQ(input->GetText(), "");
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::NEED_NETWORK_FUNC)));
  EXPECT_EQ(input->GetText(), "hello");
}

TEST(ChatView, MergesChannelsByTimeAndBlocksAndUnblocksASender) {
  TestGame game{{.Start = Starts::LatePlayer}};
  // The times decide the order across both channels. The lines of bob and cat share time 5, and
  // there the channel given first goes first.
  App::Chat()->Messages().AddRange({LineOf("ann", 1), LineOf("bob", 5)});
  App::ChatUnion()->Messages().Add(LineOf("cat", 5));
  auto view = MakeChatBox();
  game.Await(view->InitializeAsync({App::Chat(), App::ChatUnion()}));
  game.Tap("openChat");
  EXPECT_TRUE(view->IsFocus());
  EXPECT_THAT(SendersIn(view), testing::ElementsAre("ann", "bob", "cat"));
  view->SetChannel(1);
  EXPECT_THAT(SendersIn(view), testing::ElementsAre("cat"));
  EXPECT_EQ(App::ChatSelector()->CurrentIndex(), 1);

  // Only cat's line is listed in this channel, so the tap and the confirmation block cat.
  game.Tap("lines/words");
  game.Tap("yes");
  game.Tap("blocked");
  for (auto answer : {"no", "yes"}) {
    // Checked at the start of each round: the second time it proves that answering no has left the
    // block in place.
    EXPECT_TRUE(CommonLocalCacheSaveData::Instance()->IsBlockUser("cat"));
    game.Tap("unblock");
    game.Tap(answer);
  }
  EXPECT_FALSE(CommonLocalCacheSaveData::Instance()->IsBlockUser("cat"));
  EXPECT_TRUE(game.Shows("You haven't blocked anyone."));
  game.Back();

  game.Type("message", "hi");
  game.Wait(0.5);
  EXPECT_EQ(view->Get<Box>()->Position().y, 0) << "it makes room for no keyboard but one on the screen";
  for (const bool isOpen : {true, false}) {  // the first press ends the typing
    game.Back();
    game.Wait(0.1);
    EXPECT_EQ(view->IsFocus(), isOpen);
  }
}

TEST(ChatView, ReturnSendsALineOnce) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  game.Tap("openChat");
  game.Type("message", "hello");
  game.Press("Return");
  const auto view = Scenes::FindFirst<ChatView>();
  game.WaitUntil([&] { return !SendersIn(view).empty(); }, 5, "the line");
  // Leaves time for a second copy to arrive, in case the key had sent the line twice.
  game.Wait(2);
  EXPECT_EQ(SendersIn(view).size(), 1u);
  EXPECT_EQ(game.Find("message")->Get<InputField>()->GetText(), "");
}

TEST(ChatView, ASilencedPlayerIsNotToldThatTheirGearIsShared) {
  TestGame game{{.Start = Starts::LateBattle}};
  Starts::SkipStory(game);
  const std::string silence = "/db/account/" + UserAccount::Instance()->Uid + "/chat_block.json?auth=operator";
  ASSERT_EQ(Client(game.Server()).Ask("PUT", silence, "9000000000000").Status, 200);
  // The block is written on the server and takes a while to reach the game; shared any earlier,
  // the gear would still go out.
  game.WaitUntil([] { return App::Chat()->ChatBlockTs() > 0; }, 10, "the silence");
  EquipActions::ShareAsync(New<UserEquipUseCase>()->GetAll().First()).Forget();
  game.Tap("yes");
  // A window has to appear, but not the one that reports success.
  EXPECT_TRUE(game.Shows("ok"));
  EXPECT_FALSE(game.Shows(Localize::Get(E_Localize::SendChatCompleteForEquip)));
}

TEST(ChatView, AnInvitationToAFormerRaidIsNoNews) {
  // The ages, in milliseconds, lie on either side of 30 seconds: after 31 the invitation has run
  // out, after 10 it is still news.
  for (const int64_t age : {31'000, 10'000}) {
    OnlinePlayer player{{.session = true}};
    const int64_t time = App::Ntp()->UnixTimeMs() - age;
    player.Put("1/chat/Eng/a", JsonValue::Members{{"uid", "raid"}, {"msg", "7"}, {"ts", time}, {"locale", 1}});
    App::Chat()->Initialize(player.Db(), player.Db()->GetCollection("chat/Eng"));
    auto view = MakeChatBox();
    player.Run(view->InitializeAsync(App::Chat()));
    // Both invitations do arrive. The extra second gives the strip time to show, so its absence
    // means that the line was held back.
    player.PlayUntil([] { return !App::Chat()->Messages().empty(); });
    player.Play(1);
    EXPECT_EQ(view->GetNode().Find("latest")->Get<CanvasGroup>()->Alpha() > 0, age < 30'000);
  }
}

TEST(ChatView, TheStripFadesAndWhileHiddenShowsOnlyNotices) {
  TestGame game{{.Start = Starts::LatePlayer}};
  auto view = MakeChatBox();
  game.Await(view->InitializeAsync(App::Chat()));
  auto showsAfter = [&](const Ref<DataChat>& line, double seconds) {
    // Without a line it only lets more time pass.
    if (line) view->ShowOneChat(line);
    game.Wait(seconds);
    return view->GetNode().Find("latest")->Get<CanvasGroup>()->Alpha() > 0;
  };
  EXPECT_TRUE(showsAfter(LineOf("ann", 1), 6));
  // The second line starts the time anew: the strip still shows 12 seconds after the first line,
  // and is gone 9 seconds after the second.
  EXPECT_TRUE(showsAfter(LineOf("ann", 2), 6));
  EXPECT_FALSE(showsAfter(nullptr, 3));

  game.Tap("openChat");
  game.Tap("hideChat");
  // Set up again after hiding, so the hidden state has to last beyond the first set-up. From then
  // on a player's line stays unseen and a line from DataChat::Gm shows.
  game.Await(view->InitializeAsync(App::Chat()));
  EXPECT_FALSE(showsAfter(LineOf("ann", 3), 1));
  EXPECT_TRUE(showsAfter(LineOf(DataChat::Gm, 4), 1));
}

TEST(ChatView, TheStripCutsTheEndOfALongLineNotItsSpeaker) {
  TestGame game{{.Start = Starts::LatePlayer}};
  auto view = MakeChatBox();
  game.Await(view->InitializeAsync(App::Chat()));
  std::string words = "a > b";
  // Makes the line far longer than the strip has room for.
  for (int i = 0; i < 5; ++i) words += " Donaudampfschifffahrtsgesellschaft";
  FrameLoop::Post([&] { view->ShowOneChat(LineOf("ann", 1, words)); });  // lines come within a frame
  game.Wait(0.5);
  auto text = view->GetNode().Find("latestText")->Get<Text>();
  // The tolerance of half a unit allows for rounding in the measured text.
  EXPECT_LE(text->Lines().Area().Size.y, text->GetBox().Size().y + 0.5f);
  // The name at the front must survive, and the ellipsis proves that the cut was made at the end.
  EXPECT_THAT(text->DrawnText(), testing::AllOf(testing::HasSubstr("ann"), testing::EndsWith("…")));
}

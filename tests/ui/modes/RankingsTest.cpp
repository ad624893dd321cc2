/*
 * Plays the ranking features from the player's side. Most cases run a whole ModeGame: they upload
 * a score through a use case or put one into the save, let time pass, then look at the windows by
 * the names of their nodes. The others start a plainer TestGame and hand data straight to one view
 * or to the remote settings. Dates are reached with Skip, by a span from the game's own clock
 * where the event sets the date. The network signal is static, so a case that turns it off turns
 * it on again before it goes on.
 */
#include "domain/data/reward/DataRewardItem.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/ModeGame.h"

#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleTally.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/mission/DataRankEvent.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/social/DataRank.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/score/RankEventUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/net/Network.h"
#include "framework/fader/ScreenFader.h"
#include "master/mission/RankRewardMaster.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/modes/ranking/TopRankerView.h"
// Follows the claim button through its states: locked while the event runs, open after the check
// date, locked again once paid.
TEST(RankEvent, PaysTheTierOfThePlayersRankOnceAndOnlyWhenRanksAreSettled) {
  ModeGame game;
  game.Ui().Side("rankEvent").GetNode().Parent()->SetActive(true);  // as after the first quests
  // Puts the player on the board, as a rank is needed for a prize.
  game.Await(New<DB_UserStageScoreUseCase>()->UpdateAsync(1, 9, 45, true, 1));
  game.Wait(12);
  game.Calm();
  game.Tap("rankEvent/button");
  game.WaitUntil([&] { return game.Shows("claim"); }, 10, "the event's window");
  EXPECT_FALSE(game.Find("claim")->Get<Button>()->IsInteractable());
  game.Tap("ranking");
  EXPECT_TRUE(game.Shows("ranks/mine"));
  game.Back();
  game.Back();

  auto event = New<RankEventUseCase>()->GetEvent();
  // Skip takes a span, not a date. With the check date five hours away it gets 5 h 1 min, and the
  // extra minute keeps the test off the very edge.
  game.Skip(event->CheckDate() - App::Ntp()->UtcNow() + TimeSpan::FromMinutes(1));
  game.Wait(12);
  game.Calm();
  // The window has to open without a network, but the claim has to be refused, and the refusal
  // must not use the claim up: the same button pays below.
  Network::SetSignal(Network::Signal::None);
  game.Tap("rankEvent/button");
  game.WaitUntil([&] { return game.Shows("claim"); }, 10, "the event's window");
  game.Tap("claim");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)));
  game.Tap("ok");
  Network::SetSignal(Network::Signal::Good);
  // Read after the refused attempt and just before the real one, so that the difference is this
  // prize alone.
  const int32_t gems = game.User().Gem();
  // The second press of the double tap must not pay again. The exact sum checked below would show
  // it.
  game.DoubleTap("claim");
  game.Tap("yes");
  game.WaitUntil([&] { return game.Ui().Panel()->IsShowRewardPanel(); }, 10, "the reward");
  game.DismissUntil([&] { return !game.Ui().Panel()->IsShowRewardPanel(); });

  // The expected amount comes from the master data and not from a number written here. It is the
  // first tier, and that tier needs a gem item, as the result is used without a check.
  auto prize = New<DataRewardGroup>(event->RewardMasters().First()->reward_id)->Rewards().Find([](auto& reward) {
    return reward->ItemType() == E_ItemType::Gem;
  });
  EXPECT_EQ(game.User().Gem(), gems + prize->ItemValue());
  EXPECT_TRUE(game.Shows("claimed"));
  EXPECT_FALSE(game.Find("claim")->Get<Button>()->IsInteractable());
}

TEST(RankEvent, WhoHasIdledThroughItsEndFindsTheOneThatFollows) {
  ModeGame game;
  game.Ui().Side("rankEvent").GetNode().Parent()->SetActive(true);  // as after the first quests
  const auto ended = New<RankEventUseCase>()->GetEvent();
  // One minute after the end of the event that was current when the game started. The game isn't
  // restarted, so the window has to find the next event by itself.
  game.Skip(ended->EndDate() - App::Ntp()->UtcNow() + TimeSpan::FromMinutes(1));
  game.Calm();
  game.Tap("rankEvent/button");
  game.WaitUntil([&] { return game.Shows("claim"); }, 10, "the next event's window");
}

// Kill is used twice: the first login has to send the missing scores, the second must leave them
// as they are.
TEST(ModeRankings, AServerThatWasRestoredHearsAtTheNextLoginOfTheBestScoresThatItHasForgotten) {
  ModeGame game;
  const int64_t gate = DB_UserDefenceScoreUseCase::GetScore(5, 123), boss = 1800;
  // The same stage and time go into GetScore in the table of boards below. Change both together,
  // or the uploaded score won't match the expected one.
  game.User().CheckBestStage(New<DataWorld>(10, 10, 0, true), 90000, true, 1, 0);
  game.User().UpdateBestDefenceScore(gate, GlobalConfigMaster::GetInt(E_GlobalConfig::DefenceSeason));
  game.User().UpdateBestNoDieScore(boss, GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossSeason));
  // Keeps the new bests on the device, so that the server can learn of them at the login alone.
  game.Battle().SaveRepositoryWithoutServer();
  // Looks the database up at each call, because the game is killed between the reads.
  const auto entry = [&](const char* board) {
    const auto database = App::Firebase()->Database();
    return database->GetCollection(board).Child(Ranker::Uid());
  };
  const auto read = [&](const char* board, const char* field) {
    return game.Await(App::Firebase()->Database()->ReadAsync(entry(board).Child(field))).Value().ToInteger();
  };
  const std::pair<const char*, int64_t> boards[] = {
      {DB_UserStageScoreUseCase::Collection, DB_UserStageScoreUseCase::GetScore(10, 10, 90000, true)},
      {DB_UserDefenceScoreUseCase::Collection, gate},
      {DB_UserNoDieBossScoreUseCase::Collection, boss}};
  // Whatever is stored for the player goes, which leaves the boards like those of a server that
  // was set back.
  for (auto [board, best] : boards) game.Await(entry(board).RemoveAsync());
  game.Kill();
  std::vector<int64_t> times;
  for (auto [board, best] : boards) {
    EXPECT_EQ(read(board, "Score"), best) << board;
    // Kept to compare after another login that has nothing better to tell. A rewritten time would
    // cost the player the place among equal scores.
    times.push_back(read(board, "Ts"));
  }
  game.Kill();
  for (size_t i = 0; i < times.size(); ++i)
    EXPECT_EQ(read(boards[i].first, "Ts"), times[i]) << "of equal scores the older one ranks first";
}

TEST(ModeRankings, OpenFromTheirPanelsOnceSomebodyHasAScore) {
  ModeGame game;
  game.OpenMode("MenuDefence");
  // The boards are still empty here: without a network the answer is the network message, with one
  // it is "Empty". The good signal comes last, so it stays on for the uploads.
  for (auto [signal, answer] :
       {std::pair(Network::Signal::None, "NEED_NETWORK_FUNC"), {Network::Signal::Good, "Empty"}}) {
    Network::SetSignal(signal);
    game.Tap("ranking");
    EXPECT_TRUE(game.Shows(Localize::Get(answer)));
    game.Tap("ok");
  }
  game.Back();
  game.Await(New<DB_UserDefenceScoreUseCase>()->UpdateAsync(5, 123));
  game.Await(New<DB_UserNoDieBossScoreUseCase>()->UpdateAsync(2, 1800, 20));
  game.Wait(12);
  game.Calm();
  for (auto title : {"MenuDefence", "MenuNoDieBoss"}) {
    SCOPED_TRACE(title);
    game.OpenMode(title);
    game.Tap("ranking");
    EXPECT_TRUE(game.Shows("ranks/mine"));
    // One press closes the ranking and one the window of the mode, so that the next title is
    // opened from the main screen.
    for (int32_t window = 0; window < 2; ++window) game.Back();
    game.Wait(1);
  }
}

TEST(StageRanking, TheButtonShowsWhoLeadsWithTheStageInWords) {
  ModeGame game;
  game.Await(New<DB_UserStageScoreUseCase>()->UpdateAsync(90, 9, 45, true, 1));
  game.Skip(TimeSpan::FromHours(4));  // the ranking that was read at the start is stale
  game.Wait(12);
  game.Calm();
  game.Tap("idle/more");
  game.Tap("ranking/button");
  // The choice doesn't have to appear, so it is answered only if it is there.
  if (game.Shows("choice[0]")) game.Tap("choice[0]");
  game.WaitUntil([&] { return game.Shows("ranks/mine"); }, 10, "the ranking");
  // The three numbers are those uploaded at the start of the test, now read back in the words of
  // the button.
  EXPECT_TRUE(game.Shows(Localize::GetWithArgs(E_Localize::StageRankingWinFormat, 90, 9, 45)));
}

TEST(TopRankers, ShowAPlayersNameAsItWasTyped) {
  TestGame game({.Start = Starts::Windows});
  auto row = New<DataRank::DTO>();
  // A tag that is never closed, and letters beyond ASCII. Text that took the tag as markup would
  // draw the name without it.
  row->Nick = "<b>천사1004";
  row->Rank = 1;
  game.Await(App::ScreenFader()->FadeIn());
  auto rankers = App::ScreenFader()->GetNode().Find("rankers");
  game.Await(rankers->Get<TopRankerView>()->InitializeAsync({New<DataRank>("id", row)}, true));
  EXPECT_EQ(rankers->Find("name")->GetBelow<Text>()->DrawnText(), row->Nick);
}

TEST(ServerEvents, GoFromTheScreenWhenTheyEndThoughTheStageGoesOn) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  auto server = New<ServerEntity>();
  server->EventBonusCoin = 1;
  // The end is 3,600,000 ms, one hour, away. The skip of two hours below passes it, and Initialize
  // isn't called again, so the badge must notice the end itself.
  server->EventCoinEnd = App::Ntp()->UnixTimeMs() + 3'600'000;
  auto badge = BattleUI::Instance()->SeverEventView();
  badge->Initialize(server);
  game.Wait(2);
  EXPECT_TRUE(badge->GetNode().IsSelfActive());
  game.Skip(TimeSpan::FromHours(2));
  game.Wait(2);
  EXPECT_FALSE(badge->GetNode().IsSelfActive());
}

TEST(ServerEvents, PayAndShowFromTheirFirstMomentThoughTheStageHasBegunBefore) {
  TestGame game({.Start = Starts::FirstWorldBattle});
  auto server = New<ServerEntity>();
  // The entry has to carry the index of the server the player is on, or it would be meant for
  // another one.
  server->ServerIndex = App::Firebase()->Database()->Server();
  server->EventBonusCoin = 1000;
  auto settings = New<DataRemoteRoot>();
  settings->Active = 1;
  settings->ServerLive->Servers.Add(server);
  // Arrives while the battle is already running, which is the point of the test.
  App::Firebase()->Remote()->UpdateByDataRemoteRoot(settings);
  game.Wait(1);
  EXPECT_TRUE(BattleUI::Instance()->SeverEventView()->GetNode().IsSelfActive());

  const int64_t coins = PlaySession::CurrentUser()->Coin();
  BattleManager::Instance()->Tally().AddCoin(10, 0);
  // With a bonus of 1000 the 10 coins count double: 10 plus 10 more makes 20.
  EXPECT_EQ(PlaySession::CurrentUser()->Coin(), coins + 20);
}

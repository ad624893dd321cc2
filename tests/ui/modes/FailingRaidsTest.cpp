/*
 * Plays raids on a server that goes away, or on a line that fails some requests, and checks that
 * victories, stage marks and rewards come through once the connection works again. FailingRaids
 * takes the whole server down and starts it anew for the same game, while SpoiltRaids leaves it
 * running and spoils the requests that contain a given text. Both fixtures create a raid first, so
 * each test begins with one. A victory comes either from a stage fought in the raid's world or
 * from WinOutsideOfBattle, which books the fight while the player is elsewhere; FetchReward then
 * opens the raid and expects rubies.
 */
#include "base/time/NTP.h"
#include "domain/cloud/raid/DB_RaidBattleUseCase.h"
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "engine/net/Network.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/mode/RaidMaster.h"
#include "services/Client.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/SpoiltGame.h"

namespace {
/// A raid whose server stops and comes back.
struct FailingRaids : testing::Test {
  // The order of these members matters: the options take their path from the folder, the server
  // starts from the options, and the game needs the server's address. They are destroyed the other
  // way round, so the game goes before its server and the folder last.
  Folder folder;
  Services::Options options{.DataFolder = folder / "server"};
  std::optional<Services> server{options};
  ModeGame game{server->Address()};

  FailingRaids() { game.CreateRaid(); }

  // Destroys the server while the game runs on with the address it was given.
  void StopServer() { server.reset(); }
  void StartServer() {
    const std::string address = game.GetOptions().Server;
    // The game keeps the address it started with, so the new server has to listen on the same
    // port. It is what follows the last colon: "host:8123" gives 8123. The data folder in the
    // options stays the same too, so the server finds what it had stored.
    options.Port = uint16_t(std::stoi(address.substr(address.rfind(':') + 1)));
    server.emplace(options);
  }
  /// Where it has to be said that the line is down, and the player goes on from there.
  void ReadThatItNeedsTheNetwork() {
    game.WaitUntil([&] { return game.Shows("ok"); }, 60, "word of it");
    EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)));
    game.Tap("ok");
    game.Wait(1);
    // The message has to stay away once it is closed, not come back from a further try.
    EXPECT_FALSE(game.Shows("ok"));
  }
  void OpenPanel() {
    game.TapAndGo("raid/button");
    game.WaitUntil([&] { return game.Shows("raidPanel"); }, 20, "the raid's panel");
    game.Wait(1);
  }
};

/// A raid on a line that loses the answers about some of what is asked.
struct SpoiltRaids : SpoiltGame {
  SpoiltRaids() { game.CreateRaid(); }
};

/// Beats the boss while the player is elsewhere; returns the raid's room. What is to happen during the fight comes
/// last.
auto WinOutsideOfBattle(ModeGame& game, const std::function<void()>& meanwhile = [] {}) {
  // The room is taken before the player leaves it and handed back, so that a test can watch
  // IsClear on it later.
  const auto room = App::Raid()->CurrentRoomInfo();
  game.Back();
  // The start is awaited before meanwhile runs, so a fault that begins there hits the result and
  // not the start.
  game.Await(New<DB_RaidBattleUseCase>()->BattleStart(room->RoomId(), 0));
  game.Wait(3);
  meanwhile();
  // The damage equals the boss's whole health, so this one result is enough to beat it.
  game.Await(App::Raid()->BattleResult(0, true, room->Master()->BossHp, 1));
  return room;
}

void ReadThatTheResultIsKept(ModeGame& game) {
  game.WaitUntil([&] { return game.Shows("ok"); }, 60, "word of it");
  EXPECT_TRUE(game.Shows(Localize::Get("RaidResultKept")));
  game.Tap("ok");
  game.Wait(1);
}

// Opening the raid is what pays, so the rubies are counted before the tap. Whatever windows come
// up are closed until the rank shows.
void FetchReward(ModeGame& game) {
  const int32_t rubies = game.User().Ruby();
  game.TapAndGo("raid/button");
  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_GT(game.User().Ruby(), rubies);
}
}  // namespace

TEST_F(FailingRaids, AVictoryThatTheServerMissesIsToldAtTheNextEntry) {
  game.Tap("raidPanel/stage[0]");
  game.Enter(E_WorldType::Raid, "yes");
  StopServer();
  game.WaitUntil([&] { return ModeGame::IsIn(E_WorldType::Normal); }, 200, "the way back");
  StartServer();
  // The first entry has to deliver the victory that was kept, the second shows that it is not
  // booked again: the entry count is 2 both times.
  for (int entries = 0; entries < 2; ++entries) {
    game.Kill();
    OpenPanel();
    EXPECT_TRUE(game.Shows("stage[0]/done"));
    EXPECT_EQ(App::Raid()->GetEntryCount(), 2);
  }
}

TEST_F(FailingRaids, AStageThatIsWonWithoutTheServerIsDoneAsSoonAsItIsBack) {
  game.Tap("raidPanel/stage[0]");
  game.Enter(E_WorldType::Raid, "yes");
  StopServer();
  game.WaitUntil([&] { return ModeGame::IsIn(E_WorldType::Normal); }, 200, "the way back");
  ReadThatTheResultIsKept(game);
  game.WaitUntil([&] { return game.Shows("raidPanel"); }, 20, "the raid's panel");
  EXPECT_FALSE(game.Shows("stage[0]/done"));
  StartServer();
  // Nothing is tapped or restarted after the server is back, so the game has to send the result by
  // itself.
  game.WaitUntil([&] { return game.Shows("stage[0]/done"); }, 10, "the victory");
}

TEST_F(FailingRaids, AVictoryOverTheBossThatTheServerMissesCountsOnceAsSoonAsItIsBack) {
  const auto room = WinOutsideOfBattle(game, [this] { StopServer(); });
  ReadThatTheResultIsKept(game);
  StartServer();
  game.WaitUntil([&] { return room->IsClear(); }, 10, "the victory");
  // Leaves time for a further try, which would show as a higher entry count.
  game.Wait(20);
  EXPECT_EQ(App::Raid()->GetEntryCount(), 2);
  FetchReward(game);
}

TEST_F(FailingRaids, AVictoryThatIsToldAfterTheRaidsTimeStillWinsIt) {
  const auto room = WinOutsideOfBattle(game, [this] { StopServer(); });
  ReadThatTheResultIsKept(game);
  // Moves the clock ten seconds past the last moment at which a battle begun before closing could
  // end. With battles of 180 seconds and a close at 12:00:00 that is 12:03:10.
  game.Skip(room->CloseTime().AddSeconds(room->BattleSeconds() + 10) - App::Ntp()->UtcNow());
  EXPECT_TRUE(App::Raid()->IsRaidFailed());
  // The raid already counts as failed on the device. While the server is away the game may only
  // ask for the network here, as settling the raid now would lose the victory that is still
  // untold.
  game.TapAndGo("raid/button");
  ReadThatItNeedsTheNetwork();
  StartServer();
  FetchReward(game);
}

TEST_F(FailingRaids, WithoutTheServerNothingBeginsAndThePlayerIsToldAndStays) {
  StopServer();
  // Both ways into a fight are tried, the boss and a stage. The fight after the restart shows that
  // neither failed attempt blocks the next one.
  game.TapAndGo("raidPanel/start");
  ReadThatItNeedsTheNetwork();
  game.Tap("raidPanel/stage[0]");
  game.TapAndGo("yes");
  ReadThatItNeedsTheNetwork();
  EXPECT_TRUE(ModeGame::IsIn(E_WorldType::Normal) && game.Shows("raidPanel"));
  StartServer();
  game.FightInRaid("stage[0]");
  EXPECT_TRUE(game.Shows("stage[0]/done"));
}

TEST_F(FailingRaids, ARewardThatTheServerCannotGiveComesWithTheNextOpening) {
  const auto room = WinOutsideOfBattle(game);
  game.WaitUntil([&] { return room->IsClear(); }, 5, "the end");
  game.Wait(1);
  EXPECT_TRUE(game.Ui().Side("raid").IsNew());
  const int32_t rubies = game.User().Ruby();
  StopServer();
  OpenPanel();
  ReadThatItNeedsTheNetwork();
  // The panel came up at first, but goes with the message, and the reward stays due for the next
  // opening.
  EXPECT_FALSE(game.Shows("raidPanel"));
  StartServer();
  OpenPanel();
  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_GT(game.User().Ruby(), rubies);
  game.Wait(1);
  EXPECT_FALSE(game.Ui().Side("raid").IsNew());
}

TEST_F(SpoiltRaids, TheSideButtonCountsNoTimeDownForOneThatIsCleared) {
  game.Tap("raidPanel/start");
  game.Wait(2);
  WinOutsideOfBattle(game);
  // The victory is stored by now, so what fails is the restarted game's reading of it.
  line.Spoil("RaidBattle");  // word of the victory comes late
  game.Kill();
  game.WaitUntil([&] { return game.Shows("raidRoom"); }, 60, "the raid's button");
  line.Spoil("");
  game.WaitUntil([&] { return !game.Shows("raidTime"); }, 60, "the end of the countdown");
}

TEST_F(SpoiltRaids, ItsRewardWaitsUntilTheBattlesAreKnown) {
  const auto room = WinOutsideOfBattle(game);
  // Writes the time of clearing straight into the room, so the raid looks finished while the
  // player's own reward is still due.
  auto cleared = New<DB_RaidRoomUseCase>()->GetRoomReference(room->RoomId()).Child("ClearTs");
  game.Await(cleared.SetAsync(App::Ntp()->UnixTimeMs()));  // a friend has had the reward
  const int32_t rubies = game.User().Ruby();

  line.Spoil("RaidBattle");
  game.Kill();
  game.TapAndGo("raid/button");
  // Time in which the raid is open but its battles are unknown. The game must not conclude from
  // this that nothing is due.
  game.Wait(3);
  line.Spoil("");
  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_GT(game.User().Ruby(), rubies);
}

/// The friend's victory ends the raid while the server still knows nothing of the player's own.
TEST_F(SpoiltRaids, WhoHasBeatenTheBossWithoutALineIsRewardedThoughAFriendsVictoryArrivesFirst) {
  const auto room = WinOutsideOfBattle(game, [this] { line.Spoil("PUT /db/1/RaidBattle"); });
  ReadThatTheResultIsKept(game);
  auto victory = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Clear, 0);
  victory->Uid = "friend";
  victory->BossDamage = room->Master()->BossHp;
  // Goes to the server itself: on the game's line this request would contain the very text that is
  // being spoilt.
  Client(server.Address())
      .Ask("PUT", Format("/db/1/RaidBattle/{0}/friend.json", room->RoomId()), Json::Write(*victory),
           "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n");
  game.WaitUntil([&] { return room->IsClear(); }, 10, "the friend's victory");

  game.TapAndGo("raid/button");
  game.WaitUntil([&] { return game.Shows("ok"); }, 60, "word of the line");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)));
  game.Tap("ok");
  line.Spoil("");
  game.Wait(1);
  FetchReward(game);
}

TEST_F(SpoiltRaids, AResultThatIsStillUntoldIsNotForgottenForTheNextOne) {
  game.Tap("raidPanel/stage[0]");
  game.Enter(E_WorldType::Raid, "yes");
  // Names the room, so that requests about its battles fail while others still pass.
  line.Spoil(Format("RaidBattle/{0}/", App::Raid()->CurrentRoomInfo()->RoomId()));
  game.WaitUntil([&] { return game.Shows("raid/button"); }, 200, "the way back, as the device has it all");
  game.Kill();
  game.TapAndGo("raid/button");
  game.WaitUntil([&] { return game.Shows("raidPanel"); }, 60, "the raid's panel");
  line.Spoil("");
  // Wins a second stage while the first result may still be waiting. Both marks are needed at the
  // end, so the second must not take the place of the first.
  game.FightInRaid("stage[1]");
  EXPECT_TRUE(game.Shows("stage[0]/done"));
  EXPECT_TRUE(game.Shows("stage[1]/done"));
}

/// Without this no battle could begin any more where only the server's answer was lost.
TEST_F(SpoiltRaids, AResultThatTheServerHasAlreadyCountsAsTold) {
  const auto battles = New<DB_RaidBattleUseCase>();
  const std::string room = App::Raid()->CurrentRoomInfo()->RoomId();
  // Both rounds send to this one key, so the second finds its record already on the server and
  // still has to report success.
  const std::string key = battles->GetBattleReference(room).Push().Key();
  for (int time = 0; time < 2; ++time) {
    auto log = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Clear, 1);
    EXPECT_TRUE(game.Await(battles->BattleResult(room, key, log))) << time;
  }
}

TEST_F(SpoiltRaids, ARaidThatCannotBeReadIsNotForgottenForANewOne) {
  line.Spoil("RaidRoomUser");
  game.Kill();
  game.TapAndGo("raid/button");
  // An offer to create a raid would mean that an unreadable raid was taken for none. Waiting for
  // either answer lets the next line tell them apart.
  game.WaitUntil([&] { return game.Shows("ok") || game.Shows("create"); }, 60, "an answer");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)));
  line.Spoil("");
  if (game.Shows("ok")) game.Tap("ok");
  game.TapAndGo("raid/button");
  game.WaitUntil([&] { return game.Shows("raidPanel"); }, 20, "the raid's panel");
}

TEST_F(SpoiltRaids, ASecondTapWaitsForTheRaidToo) {
  line.Spoil("RaidRoomUser");
  game.Kill();
  line.Spoil("");
  // With a slow signal the raid is still being loaded at both taps, which come 0.4 apart.
  Network::SetSignal(Network::Signal::Slow);
  for (int taps = 0; taps < 2; ++taps) {
    game.TapAndGo("raid/button");
    game.Wait(0.4);
  }
  // A message ends the wait as well, so a wrong answer fails the checks below instead of running
  // into the time limit.
  game.WaitUntil([&] { return game.Shows("raidPanel") || game.Shows("ok"); }, 20, "an answer");
  EXPECT_FALSE(game.Shows("ok"));
  EXPECT_TRUE(game.Shows("raidPanel"));
}

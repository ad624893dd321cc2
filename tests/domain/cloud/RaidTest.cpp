/*
 * Plays raids from the making of a room to its reward, with a simulated player, server and clock.
 * The fixture initializes the shared RaidManager with the player's database. The tests then act
 * through the manager or its use cases, or write records straight into the server's tree as
 * another client would, and look at what the manager makes of them. Changes on the server reach
 * the manager with a delay, so a test plays until the expected count has arrived before it
 * asserts. A further InitializeAsync has the effect of a restart or a login on the next device.
 */
#include <gmock/gmock.h>

#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/raid/DB_RaidBattleUseCase.h"
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/social/DataChat.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/buff/UserBuffAdsRepository.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "engine/core/Calendar.h"
#include "engine/core/Random.h"
#include "engine/net/Network.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/mode/RaidMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/text/Localize.h"

namespace {
struct Raids : testing::Test {
  // Members are built in the order of their declaration, so the player exists before App::Raid()
  // is asked for the manager, and is destroyed after the reference to it.
  OnlinePlayer player;
  Ref<RaidManager> raid = App::Raid();

  Raids() { player.Run(raid->InitializeAsync(player.Db())); }

  // The task goes on while the player merely plays, not only under player.Run;
  // ALostAnswerMakesNoSecondRoom relies on that to stop the creation halfway.
  Task<bool> Create() { return raid->CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, false, 0); }
  Task<bool> Join(std::string id) { return raid->JoinRoom(id, PlaySession::CurrentUser(), PlaySession::CurrentHero()); }
  // Waits for the creator to show up as the one member, since the tests go on to read members and
  // logs. The id returned is also the key of the server's records, as in 1/Raid/<id>.
  std::string CreateAndWait() {
    EXPECT_TRUE(player.Run(Create()));
    player.PlayUntil([&] { return raid->Users().Count() == 1; });
    return raid->CurrentRoomInfo()->RoomId();
  }
  // A fight leaves two logs, its start and its result, so with 2 logs before it the wait ends at
  // 4. Index 0 is the boss, the higher ones are the stages. The room must already be the manager's
  // current one.
  void Fight(int32_t index, bool isClear, int64_t damage) {
    int32_t logs = raid->BattleLogs().Count();
    player.Run(raid->BattleStart(raid->CurrentRoomInfo()->FindBattleRoom(index)));
    Calendar::Skip(TimeSpan::FromSeconds(5));  // no fight is over at once
    player.Run(raid->BattleResult(index, isClear, damage, 3));
    player.PlayUntil([&] { return raid->BattleLogs().Count() == logs + 2; });
  }
  std::vector<std::string> Lines() const {
    std::vector<std::string> lines;
    for (auto& line : raid->Chat()->Messages()) lines.push_back(line->Msg());
    return lines;
  }
  /// Of somebody else.
  static Ref<DataRaidRoom::DTO> Room(int64_t secondsOld) {
    auto room = DataRaidRoom::CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, true, 0);
    room->OwnerUid = "other";
    // CreateTs counts milliseconds, so an age of 7 seconds takes 7000 off. This makes a room old
    // without moving the clock for everything else.
    room->CreateTs -= secondsOld * 1000;
    return room;
  }
  // Puts the battles into one comparable text: stage 2 at level 5 with reinforcement becomes "2:5!
  // ". Two players see the same raid if their texts are equal.
  static std::string LayoutOf(const DataRaidRoom& room) {
    std::string layout;
    for (auto& battle : room.BattleRooms()) {
      layout += Format("{0}:{1}{2} ", battle->StageIndex(), battle->Level(), battle->Reinforce() ? "!" : "");
    }
    return layout;
  }
};
}  // namespace

TEST_F(Raids, WhoeverJoinsSeesTheSameRoomsMembersAndBattles) {
  std::string id = CreateAndWait(), layout = LayoutOf(*raid->CurrentRoomInfo());
  // The boss has a battle room of its own besides the stages, hence one more than RoomCount.
  EXPECT_EQ(raid->CurrentRoomInfo()->BattleRooms().Count(), RaidMaster::Get(1)->RoomCount + 1);
  // The same id with another owner and creation time gives other battles, so the equal layouts
  // further down aren't owed to the id alone.
  EXPECT_NE(LayoutOf(*New<DataRaidRoom>(Room(7), id)), layout);
  EXPECT_TRUE(raid->IsOwner());
  player.Run(raid->SetPublic());
  player.Run(raid->StartRaid());
  Fight(2, true, 0);
  EXPECT_EQ(player.Scenes().RaidMoves, 1);
  EXPECT_THAT(Lines(), testing::Contains("The raid has begun!"));

  // The same manager now serves a second player, so it is initialized again before Bob looks for
  // the room. Ann's records stay on the server.
  player.BecomeAnother("Bob 1004");
  player.Run(raid->InitializeAsync(player.Db()));
  raid->WatchRoomList(true);
  player.PlayUntil([&] { return raid->Rooms().Count() == 1; });
  EXPECT_TRUE(raid->Rooms()[0]->IsPublic());
  // An id as it may come from a copied message: 123456 is typed as a space, 123, a zero-width
  // space, 456 and a line break. Joining has to see through all of these.
  ASSERT_TRUE(player.Run(Join(" " + id.substr(0, 3) + "\u200B" + id.substr(3) + "\n")));
  // The logs and the member count in the room list come from different records, so both are
  // awaited.
  player.PlayUntil([&] { return raid->BattleLogs().Count() == 2 && raid->Rooms()[0]->UserCount() == 2; });

  EXPECT_FALSE(raid->IsOwner());
  EXPECT_EQ(LayoutOf(*raid->CurrentRoomInfo()), layout);
  EXPECT_TRUE(raid->CurrentRoomInfo()->FindBattleRoom(2)->IsClear());
  EXPECT_EQ(raid->Users()[0]->Characters()[0]->HeroId(), 11);
  // Bob reads what happened before he came, in its order. His own name gets a word joiner (U+2060)
  // between the space and the digits.
  EXPECT_THAT(Lines(), testing::ElementsAre("Ann has joined.", "The raid has begun!", "Ann entered stage 2.",
                                            "Ann cleared stage 2!", "Bob \u20601004 has joined."));
  // Bob has fought in no battle himself, and Ann's doesn't count for him.
  EXPECT_FALSE(raid->IsBattleEntry(false));
}

TEST_F(Raids, ARaidThatStartedByItselfDoesntBeginAgainWithEachChange) {
  CreateAndWait();
  Calendar::SkipTo(raid->CurrentRoomInfo()->AutoStartTime().AddSeconds(2));
  raid->CurrentRoomInfo()->ForceStartByAuto();
  player.Run(raid->SetPublic());
  // The wait proves that the changed room has come back from the server; without it the check for
  // the missing chat line could pass before there was anything to announce.
  player.PlayUntil([&] { return raid->CurrentRoomInfo()->IsPublic(); });
  EXPECT_GT(raid->CurrentRoomInfo()->StartTs(), 0);
  EXPECT_THAT(Lines(), testing::Not(testing::Contains("The raid has begun!")));
}

TEST_F(Raids, EntryIsRefusedForTheFirstReasonThatHolds) {
  using enum RoomEnterResult;
  // The age in seconds at which a room of level 1 is closed. The last row stays three seconds
  // below it, which leaves time for the request itself.
  int64_t lastSecond = RaidMaster::Get(1)->Timeout + 30;
  struct Row {
    int64_t age;
    int32_t users, equipLevel;
    int64_t clearTs;
    RoomEnterResult result;
    int32_t level = 1;
  };
  auto rooms = New<DB_RaidRoomUseCase>();
  auto enter = [&](const std::string& id) {
    return player.Run(rooms->EnterRoom(id, PlaySession::CurrentUser(), PlaySession::CurrentHero())).first;
  };
  int32_t number = 100000;
  // Most rows hold several reasons at once, so the result shows which comes first. A room without
  // users isn't found, whatever else is wrong; a low equipment level goes before a cleared raid,
  // and that before a full room. Level 999 isn't in the tables and counts as closed. In the last
  // row three users leave one place, and the player gets it.
  for (auto row : {Row{0, 0, 50, 1, NotFoundRoom},
                   {0, 4, 50, 1, LowEntryEquipLevel},
                   {0, 4, 0, 1, Closed},
                   {lastSecond, 1, 0, 0, Closed},
                   {0, 4, 0, 0, MaxUser},
                   {0, 1, 0, 0, Closed, 999},
                   {lastSecond - 3, 3, 0, 0, Success}}) {
    auto room = Room(row.age);
    room->UserCount = row.users;
    room->EntryEquipLevel = row.equipLevel;
    room->ClearTs = row.clearTs;
    room->RaidLevel = row.level;
    std::string id = std::to_string(++number);
    player.Put("1/Raid/" + id, DataRaidRoomExtension::ToDic(room));
    EXPECT_EQ(enter(id), row.result) << id;
    // The comparison adds 1 for a success and 0 otherwise: 3 users become 4 in the last row, while
    // a refusal leaves the count as it was.
    EXPECT_EQ(player.Get("1/Raid/" + id + "/UserCount"), JsonValue(row.users + (row.result == Success))) << id;
  }
  // The last row's room, 100007, which the player has entered and which is now full with four.
  std::string joined = std::to_string(number);
  EXPECT_EQ(enter(joined), Success) << "a member needs no free place";
  // The member's record now says server 2 while the player is on server 1, so the same person is
  // refused although the uid fits.
  player.Put("1/RaidRoomUser/" + joined + "/" + player.Uid() + "/server", 2);
  EXPECT_EQ(enter(joined), InvalidServer);
  // Besides an id without a room, these are texts that would lead elsewhere as part of a path: the
  // empty one to the whole list of rooms, 100005/Nick to a field of a room that does exist.
  for (auto id : {"999999", "", "1.2", "100005/Nick"}) EXPECT_EQ(enter(id), NotFoundRoom) << id;
}

TEST_F(Raids, ANewOneNeverGoesOnFromWhatIsLeftOfAnOlderOne) {
  constexpr int32_t days = 20;
  // A generator with seed 20 yields here the number that the creation will draw first, since the
  // shared one is set to the same seed below. Six digits are kept, so 42 would become 000042.
  const std::string id = Format("{0:D6}", Random(days).Range(0, 1'000'000));
  player.Put("1/Raid/" + id, DataRaidRoomExtension::ToDic(Room(days * 86400)));
  // Has to come right before the creation, as a draw in between would shift the sequence and the
  // old room's id would no longer be tried.
  Random::Shared().Reset(days);
  EXPECT_NE(CreateAndWait(), id) << "somebody may still come for their reward";
}

TEST_F(Raids, WhoseRecordIsRefusedIsNotInAndLosesNothing) {
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(E_RecoveryType::RaidCreate);
  // Spends every point there is, so that the 1 expected below is the point with which the refused
  // creation leaves the player.
  points->UsePoint(points->GetPointByTimeElapsed());
  counters->Update(points);
  OpenClaim::Note(OpenClaim::RaidCreation, "paid");
  player.Put("1/Raid/100000", DataRaidRoomExtension::ToDic(Room(0)));

  // So many buffs make the player's record too big to be accepted, and creating, joining and
  // entering again all fail on it.
  List<Ref<UserBuffAdsEntity>> tooMany;
  for (int32_t key = 0; key < 4000; ++key) {
    tooMany.Add(New<UserBuffAdsEntity>());
    tooMany.Last()->Key = key;
  }
  App::Repository()->BuffAds()->Set(tooMany);
  EXPECT_FALSE(player.Run(Create()));
  EXPECT_EQ(counters->GetModel(E_RecoveryType::RaidCreate)->GetPointByTimeElapsed(), 1);
  EXPECT_FALSE(player.Run(Join("100000")));
  player.Run(raid->ReEnterRoom("100000", false));
  EXPECT_FALSE(raid->IsRaidEntered());
  // Without this entry the next start has no room to go back to, which is right for somebody who
  // never got in.
  EXPECT_FALSE(RaidLocalCacheSaveData::IsExist());
  // The room began with one user and must end with one: the place taken for the refused member is
  // given back, perhaps only after the join has already answered.
  player.PlayUntil([&] { return player.Get("1/Raid/100000/UserCount") == JsonValue(1); });
}

TEST_F(Raids, OneRoomAtATimeAlsoOnADoubleTap) {
  // Both tasks exist before either is run, as with two taps in a row. The second must see that the
  // first is under way, not only that a room is finished.
  auto first = Create(), second = Create();
  EXPECT_TRUE(player.Run(first));
  EXPECT_FALSE(player.Run(second));
  EXPECT_FALSE(player.Run(Join("123456")));
  // The dialog names the raid that the player is already in as the reason, not the id 123456,
  // under which nothing was made.
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::GetWithArgs(E_Localize::ErrorAlreadyRaidEntry, 165)));
  EXPECT_EQ(DatabaseSnapshot("", player.Get("1/Raid")).ChildCount(), 1u);
}

TEST_F(Raids, ALostAnswerMakesNoSecondRoom) {
  auto rooms = [&] { return DatabaseSnapshot("", player.Get("1/Raid")).ChildCount(); };
  auto creating = Create();
  player.Play(0.02);  // in which the game learns that the id is free
  // From here on requests arrive but their answers don't, so the room gets written while the game
  // can't know it.
  Network::SetSignal(Network::Signal::LosesAnswers);
  player.Play(0.02);
  ASSERT_EQ(rooms(), 1u);
  Network::SetSignal(Network::Signal::Good);
  // With the line back, the creation has to recognize the room under its id as its own. Taking it
  // for somebody else's would lead to another id and a second room.
  EXPECT_TRUE(player.Run(creating));
  EXPECT_EQ(rooms(), 1u);
}

TEST_F(Raids, CoolTimeRunningBattlesAndTheBossDamageForTheReward) {
  CreateAndWait();
  EXPECT_FALSE(raid->IsBattleReadyByCoolTime());
  for (int32_t index = 1; index <= 3; ++index) Fight(index, true, 50000);
  EXPECT_TRUE(raid->IsBattleReadyByCoolTime());
  // Three cleared stages were not enough to open the boss, the fourth is; from then on the cool
  // time no longer makes a battle ready.
  Fight(4, true, 0);
  EXPECT_FALSE(raid->IsBattleReadyByCoolTime()) << "the boss has opened";
  EXPECT_TRUE(raid->IsBattleEntry(true)) << "though a friend may beat the boss alone";

  // A reference into the table itself, so the assignment changes the limit for all code that reads
  // it. The old value is put back at the end, for the table may serve later tests too.
  int32_t& least = GlobalConfigMaster::Get("RaidRewardBossDamage")->ValueInt;
  const int32_t usual = std::exchange(least, 10000);
  // One short of the limit of 10000. The 50000 dealt in each of the stages 1 to 3 doesn't count,
  // or this would already be enough; the next fight adds the missing 1, so damage adds up over
  // fights.
  Fight(0, false, 9999);
  EXPECT_FALSE(raid->IsBattleEntry(true));
  Fight(0, false, 1);
  EXPECT_TRUE(raid->IsBattleEntry(true));
  least = usual;
}

TEST_F(Raids, ABattleThatAKillHasBrokenOffEndsForTheOthersWithTheNextStart) {
  const std::string id = CreateAndWait();
  for (const int32_t index : {0, 1}) {
    // Goes past the manager and writes only a start, as if the game had been killed during the
    // battle. The initialization that follows is the restart.
    player.Run(New<DB_RaidBattleUseCase>()->BattleStart(id, index));
    player.PlayUntil([&] { return raid->GetLogByBattlePlaying().Count() == 1; });
    player.Run(raid->InitializeAsync(player.Db()));
    player.Run(raid->WaitUntilKnownAsync());
    player.Play(1);
    // The restart ends the battle left open in stage 1, but not the one with the boss.
    EXPECT_EQ(raid->GetLogByBattlePlaying().Count(), index == 0 ? 1 : 0) << "a victory over the boss may still come";
  }
  EXPECT_EQ(raid->GetEntryCount(), 3);
}

TEST_F(Raids, ABossThatFellInLostFightsOfTwoMembersIsDeadForEverybody) {
  const std::string id = CreateAndWait();
  const int64_t health = raid->CurrentRoomInfo()->Master()->BossHp;
  // Neither fight is won, but the damage adds up: of 900 health each takes 600, together 1200. The
  // boss counts as beaten by the sum, without a log that says so.
  for (int fight = 0; fight < 2; ++fight) Fight(0, false, health * 2 / 3);
  EXPECT_TRUE(raid->CurrentRoomInfo()->IsClear());
  EXPECT_TRUE(player.Run(raid->ClearReward()));
  // The claimed victory is also noted in the room's record, where ClearTs was 0 until then.
  player.PlayUntil([&] { return player.Get("1/Raid/" + id + "/ClearTs") != JsonValue(0); });
}

TEST_F(Raids, NoMemberCanHealABossOrUndoKills) {
  const std::string id = CreateAndWait();
  const auto room = raid->CurrentRoomInfo();
  int number = 0;
  // The 7 comes first as the total that must never shrink. INT64_MIN would pull it below zero if
  // it were added, and two INT64_MAX would overflow the sum. Kills get the same values, clamped to
  // 32 bits.
  for (const int64_t damage : {int64_t(7), INT64_MIN, INT64_MAX, INT64_MAX}) {
    auto entry = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::GameOver, 0);
    entry->BossDamage = damage;
    entry->Kill = int32_t(std::clamp<int64_t>(damage, INT32_MIN, INT32_MAX));
    player.Put(Format("1/RaidBattle/{0}/{1}", id, ++number), JsonValue::Read(Json::Write(*entry)));
    player.PlayUntil([&] { return raid->BattleLogs().Count() == number; });
    EXPECT_GE(room->FindBattleRoom(0)->TotalBossDamage(), 7);
    EXPECT_GE(room->FindBattleRoom(0)->TotalKill(), 7);
  }
}

TEST_F(Raids, ABattleOfTheLastSecondCountsForAsLongAsItsStageLetsItRun) {
  const std::string id = CreateAndWait();
  auto room = raid->CurrentRoomInfo();
  // The time that the boss's own stage allows. BattleSeconds is longer, so a battle that uses its
  // stage to the full still has some time to report.
  const int32_t limit = StageBattleMaster::By<&StageBattleMaster::World>(room->FindBattleRoom(0)->World())[0]->Timeout;
  EXPECT_GT(room->BattleSeconds(), limit);
  // The running number is both the key of the record and the count of logs to wait for, so each
  // call returns only when the manager knows its entry.
  auto log = [&, number = 0](const char* member, int32_t index, E_RaidBattleStatus status) mutable {
    auto entry = New<DataRaidBattleNodeLog>(status, index);
    entry->Uid = member;
    player.Put(Format("1/RaidBattle/{0}/{1}", id, ++number), JsonValue::Read(Json::Write(*entry)));
    player.PlayUntil([&] { return raid->BattleLogs().Count() == number; });
  };
  auto isFoughtIn = [&](int32_t index) { return room->FindBattleRoom(index)->IsBattleIng(); };
  using enum E_RaidBattleStatus;
  log("bob", 1, Start);
  EXPECT_TRUE(isFoughtIn(1));
  // A member fights in one place at a time, so Bob's start in stage 2 ends his battle in stage 1
  // without a result.
  log("bob", 2, Start);
  EXPECT_FALSE(isFoughtIn(1)) << "broken off";
  // A battle room counts as fought in only through other members, so the player's own start
  // doesn't bar them from it.
  log(player.Uid().c_str(), 3, Start);
  EXPECT_FALSE(isFoughtIn(3)) << "by nobody else";

  Calendar::SkipTo(room->CloseTime().AddSeconds(-1));
  log("bob", 0, Start);
  log("eve", 0, Start);
  // Ends Eve's battle alone. Bob's, begun in the same second, keeps the boss's room busy.
  log("eve", 0, GameOver);
  // The room has closed by now, but Bob may still win, so the raid isn't lost yet. With a limit of
  // 180 and BattleSeconds of 190, this plays 180 seconds and the next step 11, after which his
  // battle is given up.
  player.Play(float(limit));
  EXPECT_TRUE(room->IsClosed() && isFoughtIn(0));
  EXPECT_FALSE(raid->IsRaidFailed() || room->IsClosedLastChance());
  player.Play(float(room->BattleSeconds() - limit) + 1);
  EXPECT_TRUE(raid->IsRaidFailed() && room->IsClosedLastChance());
  EXPECT_FALSE(isFoughtIn(0));
}

TEST_F(Raids, NoMemberCanKeepTheOthersInARaidThatIsOver) {
  const std::string id = CreateAndWait();
  const auto room = raid->CurrentRoomInfo();
  // Worked out before the records below change, as the close time may depend on them. It is the
  // latest moment at which an honest battle could still be running, plus a second.
  const DateTime end = room->CloseTime().AddSeconds(room->BattleSeconds() + 1);
  // This start and the battle's time below lie at the end of the number range. Taken at their
  // word, they would let the raid and the battle go on for ever.
  player.Put("1/Raid/" + id + "/StartTs", INT64_MAX);
  auto fight = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Start, 1);
  fight->Uid = "eve";
  fight->Time = INT64_MAX;
  player.Put("1/RaidBattle/" + id + "/1", JsonValue::Read(Json::Write(*fight)));
  player.PlayUntil([&] { return raid->BattleLogs().Count() == 1 && room->StartTs() > 0; });
  EXPECT_FALSE(raid->IsRaidFailed());
  Calendar::SkipTo(end);
  EXPECT_TRUE(raid->IsRaidFailed());
  EXPECT_TRUE(player.Run(Create()));
}

TEST_F(Raids, OneWhoseLevelIsNoMoreLetsThePlayerGo) {
  player.Put("1/Raid/" + CreateAndWait() + "/RaidLevel", 999);
  // The tables have no level 999, so the restart can't build this raid and must let go of it;
  // otherwise the player could never create another.
  player.Run(raid->InitializeAsync(player.Db()));
  EXPECT_FALSE(raid->IsRaidEntered());
  EXPECT_TRUE(player.Run(Create()));
}

TEST_F(Raids, NothingIsDecidedBeforeTheBattlesAreKnown) {
  const std::string id = CreateAndWait();
  Calendar::SkipTo(raid->CurrentRoomInfo()->CloseTime().AddSeconds(10));
  player.Run(raid->InitializeAsync(player.Db()));
  EXPECT_TRUE(raid->IsRaidEntered());
  // The time is up, but after a restart the logs are still to come and may hold a victory. Only
  // WaitUntilKnownAsync makes the verdict final.
  EXPECT_FALSE(raid->IsRaidFailed());
  EXPECT_TRUE(player.Run(raid->WaitUntilKnownAsync()));
  EXPECT_TRUE(raid->IsRaidFailed());
}

TEST_F(Raids, TheRewardIsHadOnce) {
  std::string id = CreateAndWait();
  auto rooms = New<DB_RaidRoomUseCase>();
  // All three claims are made before the first is run, two through the manager and one past it, so
  // they compete for the same reward. Which one wins doesn't matter.
  std::vector claims{raid->ClearReward(), raid->FailReward(), rooms->Reward(id, true)};
  EXPECT_EQ(std::ranges::count_if(claims, [&](auto& claim) { return player.Run(claim); }), 1);
  EXPECT_TRUE(raid->IsRewarded());
  EXPECT_FALSE(raid->CurrentRoomInfo()->IsClear()) << "nobody has beaten the boss";
  EXPECT_FALSE(player.Run(rooms->Reward(id, true)));

  // After a restart the manager must learn from what was saved that the reward is gone, not from
  // its own memory.
  player.Run(raid->InitializeAsync(player.Db()));
  player.PlayUntil([&] { return raid->Users().Count() == 1; });
  EXPECT_FALSE(player.Run(raid->ClearReward()));
  EXPECT_NE(CreateAndWait(), id);
}

TEST_F(Raids, ARewardWhoseAnswerWasLostIsStillHadAfterARestart) {
  std::string id = CreateAndWait();
  player.StopServer();
  // Taken when the claim is made, to be written as the member's reward later on.
  int64_t mark = App::Ntp()->UnixTimeMs();
  EXPECT_FALSE(player.Run(raid->FailReward()));
  // Without a server the restart finds no room, but it must not forget the raid either: the next
  // one, with the server back, still claims the reward.
  player.Run(raid->InitializeAsync(player.Db()));
  EXPECT_FALSE(raid->IsRaidEntered());

  player.StartServer();
  player.Put("1/RaidRoomUser/" + id + "/" + player.Uid() + "/reward", mark);  // it had arrived all the same
  player.Run(raid->InitializeAsync(player.Db()));
  player.PlayUntil([&] { return raid->Users().Count() == 1; });
  EXPECT_TRUE(player.Run(raid->FailReward()));
  EXPECT_FALSE(player.Run(New<DB_RaidRoomUseCase>()->Reward(id, false)));
  // A raid that was lost leaves no clear time in the room, unlike ClearReward after a victory.
  EXPECT_EQ(player.Get("1/Raid/" + id + "/ClearTs"), JsonValue(0));

  // Putting an empty value removes the room. Only now, when the server answers that it is gone, is
  // the local note of it dropped.
  player.Put("1/Raid/" + id, {});
  player.Run(raid->InitializeAsync(player.Db()));
  EXPECT_FALSE(RaidLocalCacheSaveData::IsExist());
}

TEST_F(Raids, ARewardThatIsAnsweredWhenAnotherDeviceHasTakenOverIsHadAtTheNextLogin) {
  CreateAndWait();
  App::Device()->Initialize(player.Db());
  // The claim is under way when the device is released, so its answer finds a session that has
  // ended, and the reward isn't given out here.
  auto claim = raid->FailReward();
  App::Device()->ReleaseEvent();
  EXPECT_FALSE(player.Run(claim));

  App::Device()->Initialize(player.Db());
  player.Run(raid->InitializeAsync(player.Db()));
  player.PlayUntil([&] { return raid->Users().Count() == 1; });
  EXPECT_TRUE(player.Run(raid->FailReward()));
  EXPECT_FALSE(player.Run(raid->FailReward()));
}

TEST_F(Raids, ARewardThatOnlyTheLastDeviceHasSavedIsHadByTheNextOneAndByNoSecondEntry) {
  // Older versions noted 0 when a raid began.
  for (const std::string& before : {OpenClaim::Find(OpenClaim::RaidReward), std::string("0")}) {
    SCOPED_TRACE(before);
    const std::string id = CreateAndWait();
    EXPECT_TRUE(player.Run(raid->FailReward()));
    OpenClaim::Note(OpenClaim::RaidReward, before);  // comes with the earlier save from which the next device goes on
    // The first login finds an older note than the server's reward and pays once more, since that
    // save never got it. This payment is noted, so the second login gets nothing.
    for (bool isOwed : {true, false}) {
      player.Run(raid->InitializeAsync(player.Db()));
      player.PlayUntil([&] { return raid->Users().Count() == 1; });
      EXPECT_EQ(player.Run(raid->FailReward()), isOwed);
    }

    // Forgets the room on the device, so the player comes in by its number like a newcomer. The
    // noted claim must hold there too.
    RaidLocalCacheSaveData::Delete();
    player.Run(raid->InitializeAsync(player.Db()));
    EXPECT_TRUE(player.Run(Join(id)));
    player.PlayUntil([&] { return raid->Users().Count() == 1; });
    EXPECT_FALSE(player.Run(raid->FailReward()));
  }
}

TEST_F(Raids, ARewardThatIsOwedIsHadWhereTheLineWasDownAtTheLoginAndTheRoomIsEnteredByItsNumber) {
  const std::string id = CreateAndWait(), before = OpenClaim::Find(OpenClaim::RaidReward);
  EXPECT_TRUE(player.Run(raid->FailReward()));
  OpenClaim::Note(OpenClaim::RaidReward, before);  // comes with the earlier save from which the next device goes on
  // The login fails to find the room, so what is owed can't be settled there and has to be settled
  // by Join.
  player.StopServer();
  player.Run(raid->InitializeAsync(player.Db()));
  ASSERT_FALSE(raid->IsRaidEntered());
  player.StartServer();
  for (bool isOwed : {true, false}) {
    ASSERT_TRUE(player.Run(Join(id)));
    player.PlayUntil([&] { return raid->Users().Count() == 1; });
    EXPECT_EQ(player.Run(raid->FailReward()), isOwed);
  }
}

TEST_F(Raids, ARewardOfARaidThatTheSaveHasNeverKnownIsHadWhereItsRoomIsEnteredByItsNumber) {
  // The note is read before the room is made, so it knows nothing of this raid. The order of the
  // two declarations matters.
  const std::string before = OpenClaim::Find(OpenClaim::RaidReward), id = CreateAndWait();
  EXPECT_TRUE(player.Run(raid->FailReward()));
  OpenClaim::Note(OpenClaim::RaidReward, before);  // comes with the earlier save from which the next device goes on
  RaidLocalCacheSaveData::Delete();
  player.Run(raid->InitializeAsync(player.Db()));
  for (bool isOwed : {true, false}) {
    ASSERT_TRUE(player.Run(Join(id)));
    player.PlayUntil([&] { return raid->Users().Count() == 1; });
    EXPECT_EQ(player.Run(raid->FailReward()), isOwed);
  }
}

TEST_F(Raids, ServersThatShareTheirRaidsTagTheNamesInTheChat) {
  player.ChangeSettings([](JsonValue& settings) {
    // RaidPath replaces the server's own number at the head of the path: the room lies under
    // raids/Raid instead of 1/Raid. The tag [S1] in the chat comes from the server index.
    settings.Ensure("ServerLive") = JsonValue::Read(R"({"Servers":[{"ServerIndex":1,"RaidPath":"raids"}]})");
  });
  std::string id = CreateAndWait();
  EXPECT_EQ(player.Get("raids/Raid/" + id + "/Nick"), JsonValue("Ann"));
  raid->Chat()->On();
  EXPECT_TRUE(raid->Chat()->SendChat("go"));
  player.PlayUntil([&] { return Lines().back() == "go"; });
  EXPECT_EQ(raid->Chat()->Messages().Last()->GetMessage(), "<color=#ffffffff>[S1] Ann</color> : go");
}

TEST_F(Raids, AMemberWhoseGameHasOtherTablesFightsWithWhatOursKnow) {
  // Hero 99999 is in no table and is left out, while hero 11 stays. The unknown upgrade and the
  // null in the list must not break the reading either.
  auto member = Json::Read<Ref<DataRaidUser::DTO>>(R"({"nick": "Bob",
    "Characters": [{"Character": {"HeroId": 99999}}, {"Character": {"HeroId": 11, "Level": 1}}],
    "AscendUpgrades": [{"Id": 99999, "Level": 1}, null]})");
  auto heroes = New<DataRaidUser>(member)->Characters();
  ASSERT_EQ(heroes.Count(), 1);
  EXPECT_EQ(heroes[0]->HeroId(), 11);
}

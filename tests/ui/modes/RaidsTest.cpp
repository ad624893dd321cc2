#include "master/define/ItemEnums.h"
#include "ui/modes/ModeGame.h"
#include "ui/modes/raid/RaidCreatePopup.h"

#include "Folder.h"
#include "app/FaultyLine.h"
#include "base/time/NTP.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/StageWaveManager.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/cloud/raid/DB_RaidBattleUseCase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/raid/DataRaidUser.h"
#include "domain/data/social/DataChat.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/net/Network.h"
#include "framework/popup/ScreenSnapshot.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "master/mode/RaidMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "services/Client.h"
#include "services/Services.h"
#include "tools/driver/Screen.h"
#include "tools/testplayer/TestPlayer.h"
TEST(RaidWindows, OnePlayerClearsARaidAndIsPaidOnce) {
  ModeGame game;
  const int32_t points = ModeGame::Points(E_RecoveryType::RaidCreate);
  game.CreateRaid();
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), points - 1);
  game.Tap("raidPanel/start");
  game.Tap("raidPanel/boss/lock");
  game.Tap("ok");

  game.FightInRaid("stage[0]");
  EXPECT_TRUE(game.Shows("stage[0]/done"));
  for (auto kind : {E_Mission::RaidCreate, E_Mission::PlayRaid}) EXPECT_EQ(ModeGame::Counted(kind), 1) << ToText(kind);
  for (int32_t room = 2; room <= 4; ++room) game.Await(App::Raid()->BattleResult(room, true, 0, 60));
  game.WaitUntil([&] { return !game.Shows("raidPanel/boss/lock"); }, 5, "the boss");
  const int32_t rubies = game.User().Ruby();
  for (int tries = 0; tries < 5 && !App::Raid()->CurrentRoomInfo()->IsClear(); ++tries) game.FightInRaid("boss");
  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_EQ(game.TextOf("myRank"), "My rank: 1");
  const int32_t paid = game.User().Ruby();
  EXPECT_GT(paid, rubies);

  game.Restart();
  game.Calm();
  if (App::Raid()->IsRaidEntered()) {
    game.Tap("raid/button");
    game.Wait(2);
    game.Back();
    game.Wait(1);
  }
  EXPECT_FALSE(App::Raid()->IsRaidEntered());
  EXPECT_EQ(game.User().Ruby(), paid);
}

TEST(RaidWindows, AHighRaidOpensWhereItsNextStageStands) {
  ModeGame game;
  RaidMaster::Get(1)->RoomCount = 13;
  game.CreateRaid();
  auto isInSight = [&](int32_t card) {
    const Vec3 middle = game.Find(Format("raidPanel/stage[{0}]", card))->Position();
    auto window = Box::Of(*game.Find("raidPanel/stages"))->Corners();
    return window[0].y < middle.y && middle.y < window[2].y;
  };
  const int32_t highest = 0, lowest = 12;  // cards are counted from above
  EXPECT_TRUE(isInSight(lowest));
  EXPECT_FALSE(isInSight(highest));

  for (int32_t room = 1; room <= 12; ++room) game.Await(App::Raid()->BattleResult(room, true, 0, 60));
  game.Back();
  game.Wait(1);
  game.Tap("raid/button");
  game.Wait(2);
  EXPECT_TRUE(isInSight(highest));
}

/// Makes the player's raid somebody else's, in which the player has never been.
std::string GiveAway(ModeGame& game) {
  game.Wait(25);  // the server keeps a new member's seat for that long
  const std::string room = App::Raid()->CurrentRoomInfo()->RoomId(), self = App::Raid()->Users().First()->Uid();
  App::Raid()->ReleaseCurrentRaid(true);
  const std::string key = "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n";
  auto member = [&](const std::string& uid) { return Format("/db/1/RaidRoomUser/{0}/{1}.json", room, uid); };
  Client server(game.Server());
  server.Ask("PUT", member("friend"), server.Ask("GET", member(self), "", key).Body, key);
  server.Ask("DELETE", member(self), "", key);
  return room;
}

struct RaidRooms : testing::Test {
  ModeGame game;

  RaidRooms() { game.CreateRaid(); }

  /// One with a boss, or one that asks for kills.
  static Ref<DataRaidBattleRoom> Room(bool hasBoss) {
    return App::Raid()->CurrentRoomInfo()->BattleRooms().Find([=](auto& room) {
      auto stages = StageBattleMaster::By<&StageBattleMaster::World>(room->World());
      auto stage = stages.Find([&](auto& row) { return row->Index == room->StageIndex(); });
      return !room->IsRaidBoss() && (stage->TargetMonsterKill == 0) == hasBoss;
    });
  }
  /// By its number: the first stages stand at the bottom.
  std::string CardOf(const Ref<DataRaidBattleRoom>& room) {
    int32_t card = 0;
    while (game.TextOf(Format("raidPanel/stage[{0}]/number", card)) != std::to_string(room->Index())) ++card;
    return Format("stage[{0}]", card);
  }
  /// How another member's battle has ended; with the boss by a blow that it can't survive.
  void Tell(const std::string& member, E_RaidBattleStatus status, int32_t index) {
    const auto room = App::Raid()->CurrentRoomInfo();
    auto end = New<DataRaidBattleNodeLog>(status, index);
    end->Uid = member;
    if (index == 0) end->BossDamage = room->Master()->BossHp;
    Client(game.Server())
        .Ask("PUT", "/db/1/RaidBattle/" + room->RoomId() + "/" + member + ".json", Json::Write(*end),
             "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n");
  }
  static int64_t FallsOfTheBoss() {
    return std::ranges::count_if(App::Raid()->Chat()->Messages().Items(),
                                 [](auto& line) { return line->Msg().contains("brought the boss down"); });
  }
};

TEST_F(RaidRooms, ABossKeepsTheWoundsOfLostFights) {
  auto room = Room(true);
  EXPECT_TRUE(game.Shows("raidPanel/" + CardOf(room) + "/chief"));
  constexpr int64_t wound = 7;
  game.Await(App::Raid()->BattleResult(room->Index(), false, wound, 0));

  for (bool isLost : {true, false}) {
    game.Tap("raidPanel/" + CardOf(room));
    game.Enter(E_WorldType::Raid, "yes");
    auto& enemies = *BattleManager::Instance()->EnemyManager();
    game.WaitUntil([&] { return !enemies.BossDatas().empty(); }, 60, "the boss");
    auto boss = enemies.BossDatas().First();
    EXPECT_EQ(boss->RemainHp(), boss->Hp() - wound);
    if (!isLost) break;

    enemies.SetInvincibilityMode(true);
    constexpr int32_t notes = 20;
    auto find = New<UserTreasureEntity>();
    find->ItemType = int32_t(E_ItemType::Item), find->ItemId = notes, find->ItemValue = 3;
    const int64_t held = ModeGame::Held(notes) + find->ItemValue;
    auto& drops = *BattleManager::Instance()->FieldDrop();
    drops.DropTreasureAsync(Vec3(0), find).Forget();
    game.Wait(1);
    game.WaitUntil([&] { return !drops.IsExistFieldDrop(); }, 20, "the find");
    auto figure = enemies.Characters().Find([&](auto& enemy) { return enemy->Data() == boss; });
    figure->Status()->SetHp(boss->Hp());  // some heal themselves
    BattleManager::Instance()->SetPlayTime(10'000);
    game.DismissUntil([&] { return ModeGame::IsIn(E_WorldType::Normal) && game.Shows("raidPanel"); }, 60);
    game.Wait(1);
    EXPECT_EQ(room->TotalBossDamage(), wound);
    EXPECT_EQ(ModeGame::Held(notes), held);  // what was picked up stays
  }
  game.FightOut(E_WorldType::Raid, "raidPanel");
  EXPECT_TRUE(game.Shows(CardOf(room) + "/done"));
}

TEST_F(RaidRooms, TheReaperIsNotTakenForABossWhoHasNeverCome) {
  auto room = Room(true);
  constexpr int64_t wound = 7;
  game.Await(App::Raid()->BattleResult(room->Index(), false, wound, 0));
  game.Tap("raidPanel/" + CardOf(room));
  game.Enter(E_WorldType::Raid, "yes");
  auto& battle = *BattleManager::Instance();
  battle.SetPlayTime(battle.Stage()->WaveManager()->EndTime() * 0.8f);
  game.WaitUntil([&] { return !battle.EnemyManager()->BossDatas().empty(); }, 30, "the reaper");
  auto reaper = battle.EnemyManager()->BossDatas().First();
  ASSERT_TRUE(reaper->IsReaper());
  EXPECT_FALSE(reaper->IsCustomRemain()) << "it has the boss's wound";

  battle.SetPlayTime(10'000);
  game.DismissUntil([&] { return ModeGame::IsIn(E_WorldType::Normal) && game.Shows("raidPanel"); }, 60);
  game.Wait(1);
  EXPECT_EQ(room->TotalBossDamage(), wound);
}

TEST_F(RaidRooms, TheKillsOfLostFightsCount) {
  auto room = Room(false);
  for (int32_t kills : {30, 20}) game.Await(App::Raid()->BattleResult(room->Index(), false, 0, kills));
  game.FightInRaid(CardOf(room));
  EXPECT_TRUE(game.Shows(CardOf(room) + "/done"));
  EXPECT_EQ(App::Raid()->BattleLogs().Last()->Kill, 10);
}

TEST(RaidWindows, ARaidThatNobodyStartsRunsByItselfAndTellsItsTime) {
  ModeGame game;
  game.CreateRaid();
  game.Back();
  game.Wait(1);
  EXPECT_TRUE(game.Shows("raidRoom") && !game.Shows("raidTime"));
  game.Skip(TimeSpan::FromMinutes(1));
  game.Calm();
  EXPECT_TRUE(game.Shows("raidTime"));
}

TEST(RaidWindows, ARaidThatRunsOutOfTimeGivesItsPointBackBesidesThoseOfTheDay) {
  ModeGame game;
  game.CreateRaid();
  game.Skip(App::Raid()->CurrentRoomInfo()->CloseTime() - App::Ntp()->UtcNow() - TimeSpan::FromSeconds(20));
  game.Calm();
  auto counter = [] { return New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::RaidCreate); };
  ASSERT_EQ(counter()->GetPointByTimeElapsed(), counter()->MaxPoint());

  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_EQ(counter()->GetPointByTimeElapsed(), counter()->MaxPoint() + 1);
  EXPECT_EQ(counter()->UseCountGem(), 0) << "a refill can still be bought";
  game.Wait(1);
  game.Back();
  EXPECT_TRUE(game.Shows("failed"));
  game.Back();
  game.Wait(1);
  EXPECT_FALSE(App::Raid()->IsRaidEntered());
}

TEST(RaidWindows, ABattleThatOutlivesTheRaidsTimeStillWinsIt) {
  ModeGame game;
  game.CreateRaid();
  const auto room = App::Raid()->CurrentRoomInfo();
  game.Skip(room->CloseTime() - App::Ntp()->UtcNow() - TimeSpan::FromSeconds(10));
  game.Calm();
  game.Await(New<DB_RaidBattleUseCase>()->BattleStart(room->RoomId(), 0));
  game.Wait(120);
  EXPECT_TRUE(game.Shows("counting") && !game.Shows("failed"));
  const int32_t rubies = game.User().Ruby();
  game.Await(App::Raid()->BattleResult(0, true, room->Master()->BossHp, 1));
  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_GT(game.User().Ruby(), rubies);
}

TEST(RaidWindows, AKillWhileARoomIsMadeLeavesTheRoomOrItsPoint) {
  ModeGame game;
  int32_t rooms = 0;
  for (const double seconds : {0.0, 0.2, 0.25, 0.3, 0.35, 0.5}) {
    SCOPED_TRACE(seconds);
    auto counters = New<UserRecoveryUseCase>();
    auto points = counters->GetModel(E_RecoveryType::RaidCreate);
    points->Recovery(1, E_PayType::Free);  // which is the most
    counters->Update(points);
    New<RepositoryStoreLocal>()->UpdateWithSave();
    game.Tap("raid/button");
    game.Tap("create");
    game.TapAndGo("create");
    game.Wait(seconds);
    game.Kill();
    const bool hasRoom = App::Raid()->IsRaidEntered();
    EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), hasRoom ? 0 : 1);
    App::Raid()->ReleaseCurrentRaid(true);
    rooms += hasRoom;
  }
  EXPECT_GT(rooms, 0);
  EXPECT_LT(rooms, 6);
}

TEST(RaidWindows, AKillBetweenTheEntryAndItsPaymentLeavesItOwedOnce) {
  ModeGame game;
  game.CreateRaid();
  const std::string room = GiveAway(game);
  const int32_t points = ModeGame::Points(E_RecoveryType::Raid);
  ASSERT_TRUE(game.Await(App::Raid()->JoinRoom(room, PlaySession::CurrentUser(), PlaySession::CurrentHero())));
  for (int kills = 0; kills < 2; ++kills) {
    game.Kill();
    EXPECT_TRUE(App::Raid()->IsRaidEntered());
    EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), points - 1);
  }
}

/// As a Japanese keyboard writes it.
static std::string Wide(const std::string& digits) {
  std::string wide;
  for (char digit : digits) wide += std::string("\xEF\xBC") + char(digit - '0' + 0x90);
  return wide;
}

TEST(RaidWindows, ARoomIsPaidForOnceHoweverOftenItIsEntered) {
  ModeGame game;
  game.CreateRaid();
  const std::string room = GiveAway(game);
  const int32_t points = ModeGame::Points(E_RecoveryType::Raid);
  for (bool hasPoints : {true, true, false}) {
    auto counters = New<UserRecoveryUseCase>();
    auto entries = counters->GetModel(E_RecoveryType::Raid);
    if (!hasPoints) entries->UsePoint(points - 1);
    counters->Update(entries);
    game.Back();
    game.Wait(1);
    game.Tap("raid/button");
    game.Type("roomId", Wide(room));
    game.Tap("join");
    game.WaitUntil([&] { return game.Shows("raidPanel"); }, 10, "its panel");
    game.Wait(1);
    EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), hasPoints ? points - 1 : 0);
    App::Raid()->ReleaseCurrentRaid(true);  // as on another device
  }
}

TEST(RaidWindows, AnEntryWhoseAnswerWasLostIsPaidForWithTheNextTry) {
  Folder folder;
  Services server{{.DataFolder = folder / "server", .OperatorKey = Driver::OperatorKey}};
  FaultyLine line(server.Address());
  ModeGame game(line.Address());
  game.CreateRaid();
  const std::string room = GiveAway(game);
  const int32_t points = ModeGame::Points(E_RecoveryType::Raid);
  game.Back();
  game.Wait(1);
  game.Tap("raid/button");
  game.Type("roomId", room);
  line.Spoil("PUT /db/1/RaidRoomUser", FaultyLine::Fault::LoseAnswer);
  game.Tap("join");
  game.WaitUntil([&] { return game.Shows("ok"); }, 60, "word of it");
  game.Tap("ok");
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), points);
  line.Spoil("");
  game.Tap("join");
  game.WaitUntil([&] { return game.Shows("raidPanel"); }, 10, "its panel");
  game.Wait(1);
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), points - 1);
}

TEST(RaidWindows, AWrongIdCostsNothing) {
  ModeGame game;
  const int32_t points = ModeGame::Points(E_RecoveryType::Raid);
  game.Tap("raid/button");
  EXPECT_TRUE(game.Shows("empty"));
  game.Type("roomId", " 123456 ");
  game.Tap("join");
  game.WaitUntil([&] { return game.Shows("ok"); }, 10, "the refusal");
  game.Tap("ok");
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), points);
  EXPECT_TRUE(game.Shows("join"));
}

TEST(RaidWindows, WithoutAPointTheListSaysSoAndLetsGo) {
  ModeGame game;
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(E_RecoveryType::Raid);
  points->UsePoint(points->GetPointByTimeElapsed());
  counters->Update(points);
  game.Tap("raid/button");
  game.Type("roomId", "123456");
  game.Tap("join");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::NotEnoughEntryTicket)));
  game.Tap("ok");
  game.Tap("window/close");
  EXPECT_FALSE(game.Shows("join"));
  game.Tap("raid/button");
  EXPECT_TRUE(game.Shows("join"));
}

TEST(RaidWindows, ARoomIsOnOfferOnlyWhileThereIsAPointForIt) {
  ModeGame game;
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(E_RecoveryType::RaidCreate);
  game.Open<RaidCreatePopup>(PlaySession::CurrentUser());
  const auto isGrey = [&] { return game.Find("create")->Get<Button>()->IsGrey(); };
  EXPECT_FALSE(isGrey());
  points->UsePoint(points->GetPointByTimeElapsed());
  counters->Update(points);
  game.Wait(1.1);
  EXPECT_TRUE(isGrey());
  game.Skip(TimeSpan::FromSeconds(points->GetRecoveryTargetTime()));
  game.Wait(1.1);
  EXPECT_FALSE(isGrey());
}

TEST(RaidWindows, WithoutANetworkNobodyJoinsAndThePlayerIsTold) {
  ModeGame game;
  const int32_t points = ModeGame::Points(E_RecoveryType::Raid);
  game.Tap("raid/button");
  game.Type("roomId", "123456");
  Network::SetSignal(Network::Signal::None);
  game.TapAndGo("join");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)); }, 60, "word of it");
  Network::SetSignal(Network::Signal::Good);
  game.Tap("ok");
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::Raid), points);
  EXPECT_TRUE(game.Shows("join"));
}

TEST(RaidWindows, AfterAKillInABattleThePlayerIsStillInTheRaidAndCanFinishTheRoom) {
  ModeGame game;
  game.CreateRaid();
  const int32_t points = ModeGame::Points(E_RecoveryType::RaidCreate);
  game.Tap("raidPanel/stage[0]");
  game.Enter(E_WorldType::Raid, "yes");
  game.Kill();
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), points);
  game.Tap("raid/button");
  game.Wait(1);
  EXPECT_FALSE(game.Shows("stage[0]/done"));
  game.FightInRaid("stage[0]");
  EXPECT_TRUE(game.Shows("stage[0]/done"));
}

static void EnterRaid(ModeGame& game) {
  game.CreateRaid();
  game.Tap("raidPanel/stage[0]");
  game.Enter(E_WorldType::Raid, "yes");
}

TEST(RaidWindows, AStageThatIsWonStaysSoThoughTheGameIsKilledInItsFanfare) {
  ModeGame game;
  EnterRaid(game);
  game.DismissUntil([&] { return game.Battle().Phase() == BattlePhase::Ending; }, 200);
  game.Kill();
  game.Tap("raid/button");
  game.Wait(1);
  EXPECT_TRUE(game.Shows("stage[0]/done"));
}

TEST_F(RaidRooms, WhoeverHasFoughtIsRewardedAndWhoeverHasNotIsNamedBeforeTheBossIsCalled) {
  const auto room = App::Raid()->CurrentRoomInfo();
  const std::string key = "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n";
  Client server(game.Server());
  const std::string member = R"({"uid":"bero","nick":"Bero","heroId":1,"reward":0,"server":1})";
  server.Ask("PUT", "/db/1/RaidRoomUser/" + room->RoomId() + "/bero.json", member, key);
  for (int32_t stage = 1; stage <= room->UnlockRoomCount(); ++stage)
    game.Await(App::Raid()->BattleResult(stage, true, 0, 60));
  game.WaitUntil([&] { return App::Raid()->Users().Count() == 2 && !game.Shows("raidPanel/boss/lock"); }, 10, "Bero");
  game.Tap("raidPanel/boss");
  EXPECT_TRUE(game.TextOf("question").contains("Bero"));

  const int32_t rubies = game.User().Ruby();
  Tell("bero", E_RaidBattleStatus::Clear, 0);
  game.WaitUntil([&] { return !game.Shows("question"); }, 10, "the end of a question about a boss that is down");
  game.DismissUntil([&] { return game.Shows("myRank"); });
  EXPECT_GT(game.User().Ruby(), rubies);
}

TEST_F(RaidRooms, ABossThatAFriendBringsDownMeanwhileFallsOnce) {
  const auto boss = App::Raid()->CurrentRoomInfo()->FindBattleRoom(0);
  const Task<> start = App::Raid()->BattleStart(boss);
  Tell("bero", E_RaidBattleStatus::Clear, 0);
  game.Await(start);
  ASSERT_EQ(App::Raid()->GetEntryCount(), 1) << "the victory came first";
  Tell("cara", E_RaidBattleStatus::Clear, 0);  // who was in the fight, too
  for (int i = 0; i < 10; ++i) {
    game.Wait(0.5);
    EXPECT_TRUE(ModeGame::IsIn(E_WorldType::Normal)) << "fights a boss that is down";
  }
  EXPECT_EQ(boss->Logs().Count(), 3);
  EXPECT_EQ(FallsOfTheBoss(), 1);
}

TEST_F(RaidRooms, WhoeverBringsTheBossDownIsNamedThoughTheWoundsOfLostFightsWouldHaveDone) {
  Tell("bero", E_RaidBattleStatus::GameOver, 0);
  Tell("cara", E_RaidBattleStatus::Clear, 0);
  game.Wait(2);
  EXPECT_EQ(FallsOfTheBoss(), 1);
}

TEST_F(RaidRooms, AStageThatIsWonAfterTheFallOfTheBossIsToldToo) {
  Tell("bero", E_RaidBattleStatus::Clear, 0);
  Tell("cara", E_RaidBattleStatus::Clear, 1);
  game.Wait(2);
  const auto stage = Localize::GetWithArgs(E_Localize::RaidSystemRoomClear, "Unknown", 1, 0);
  EXPECT_TRUE(App::Raid()->Chat()->Messages().Find([&](auto& line) { return line->Msg() == stage; }));
}

TEST_F(RaidRooms, AStageThatAFriendWinsMeanwhileIsStillFought) {
  const auto stage = App::Raid()->CurrentRoomInfo()->FindBattleRoom(1);
  const Task<> start = App::Raid()->BattleStart(stage);
  Tell("bero", E_RaidBattleStatus::Clear, 1);
  game.Await(start);
  ASSERT_TRUE(stage->IsClear());
  game.WaitUntil([&] { return ModeGame::IsIn(E_WorldType::Raid); }, 10, "the fight");
}

TEST_F(RaidRooms, ItsPanelHasAllMembersInView) {
  const std::string key = "Authorization: Bearer " + std::string(Driver::OperatorKey) + "\r\n";
  const std::string members = "/db/1/RaidRoomUser/" + App::Raid()->CurrentRoomInfo()->RoomId() + "/";
  Client server(game.Server());
  const std::string own = server.Ask("GET", members + App::Raid()->Users().First()->Uid() + ".json", "", key).Body;
  const int32_t seats = App::Raid()->CurrentRoomInfo()->MaxUser();
  for (int32_t i = 1; i < seats; ++i) server.Ask("PUT", members + Format("friend{0}.json", i), own, key);
  game.WaitUntil([&] { return App::Raid()->Users().Count() == seats; }, 10, "the others");
  game.Wait(1);
  for (int32_t i = 0; i < seats; ++i) {
    const Handle<Node> face = game.Find(Format("raidPanel/member[{0}]/face", i));
    EXPECT_TRUE(face && game.Sight().TryReach(*face)) << i;
  }
}

TEST(RaidWindows, ARoomThatArrivesWhileTheListShowsGetsARowUnlessItIsOver) {
  for (bool isOver : {false, true}) {
    ModeGame game;
    game.CreateRaid();
    const auto room = App::Raid()->CurrentRoomInfo();
    game.Back();
    if (isOver) {
      game.Await(New<DB_RaidBattleUseCase>()->BattleStart(room->RoomId(), 0));
      game.Wait(3);
      game.Await(App::Raid()->BattleResult(0, true, room->Master()->BossHp, 1));
      game.Await(App::Raid()->ClearReward());
      game.Wait(1);
    }
    App::Raid()->ReleaseCurrentRaid(true);
    App::Raid()->Rooms().Clear();  // as after a login
    game.Wait(1);
    game.Tap("raid/button");
    game.Wait(2);
    EXPECT_EQ(game.Shows("empty"), isOver);
    if (!isOver) EXPECT_EQ(game.TextOf("rooms/number"), room->RoomId());
  }
}

TEST(RaidWindows, AnInvitationInTheChatEndsWithItsRaid) {
  ModeGame game;
  game.CreateRaid();
  const auto room = App::Raid()->CurrentRoomInfo();
  game.Back();
  App::Raid()->ReleaseCurrentRaid(true);
  game.Wait(1);
  game.Tap("openChat");
  game.Wait(1);
  EXPECT_TRUE(game.TextOf("lines/noticeWords").contains("is open"));

  game.Skip(room->CloseTime() - App::Ntp()->UtcNow());
  game.Tap("lines/noticeWords");
  game.Wait(1);
  EXPECT_FALSE(game.Shows("create"));
  EXPECT_TRUE(game.TextOf("lines/noticeWords").contains("is over"));
}

TEST(RaidWindows, AnInvitationInTheChatHoldsNobodyUpOnADeadLine) {
  ModeGame game;
  game.CreateRaid();
  game.Back();
  App::Raid()->ReleaseCurrentRaid(true);
  game.Wait(5);  // the ranking is read anew
  Network::SetSignal(Network::Signal::Silent);
  game.Tap("openChat");
  game.Wait(1);
  game.Back();
  game.Wait(0.5);
  EXPECT_FALSE(game.Shows("lines")) << "the back key waits for the cloud";

  game.Tap("openChat");
  game.Tap("lines/noticeWords");
  game.Tap("closeChat");
  game.Wait(40);
  EXPECT_FALSE(game.Shows("create")) << "who has gone on is called away";
  Network::SetSignal(Network::Signal::Good);
}

TEST(RaidWindows, TheFightGoesOnInSightBehindAQuestion) {
  ModeGame game;
  EnterRaid(game);
  game.Back();
  game.Wait(1);
  EXPECT_TRUE(game.Shows("no"));
  EXPECT_TRUE(game.Battle().IsBattleScreenMode());
  EXPECT_EQ(Scenes::FindFirst<ScreenSnapshot>()->Alpha(), 0) << "a picture in which the time stands still";
}

TEST(RaidWindows, AQuestionAboutTheFightGoesWithIt) {
  ModeGame game;
  EnterRaid(game);
  game.Back();
  const std::string question = Localize::Get(E_Localize::AskTitle) + "\n" + Localize::Get("AskTitleInBattle");
  EXPECT_TRUE(game.Shows(question));
  game.Hero()->Status()->SetNoDieMode();
  game.WaitUntil([&] { return game.Battle().Phase() >= BattlePhase::Ending; }, 180, "the end of the fight");
  game.Wait(1);
  EXPECT_FALSE(game.Shows(question)) << "its rewards are won";
  game.WaitUntil([] { return ModeGame::IsIn(E_WorldType::Normal); }, 60, "the idle stage");
}

TEST(RaidWindows, AnInvitationInTheChatEndsNoFightThatHasCostItsEntry) {
  ModeGame game;
  game.CreateRaid();
  const std::string room = App::Raid()->CurrentRoomInfo()->RoomId();
  game.Back();
  App::Raid()->ReleaseCurrentRaid(true);
  game.Wait(1);
  const auto follow = [&] {
    App::RaidNotifyChat()->AddSystemChatByLocal(E_LocalizeForFixed::ChatRaidCreateFormat, room, "raid");
    game.Tap("openChat");
    game.Tap("lines/noticeWords");
    game.Wait(0.5);
  };
  follow();
  EXPECT_TRUE(game.Shows("create"));
  for (int32_t windows = 2; windows > 0; --windows) game.Back();

  ModeGame::SetTickets(103, 1);
  game.OpenMode("DungeonTitle_1");
  game.Enter(E_WorldType::Dungeon);
  follow();
  EXPECT_FALSE(game.Shows("create"));
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::MissionGuideAfterFight)));
}

TEST(ModeHabits, TheTestPlayerSeesARaidThroughToItsReward) {
  ModeGame game;
  TestPlayer player(game, {LearnTheMainRoad, LearnRaids});
  const int32_t rubies = game.User().Ruby();
  for (int32_t round = 0; round < 400 && !(game.User().Ruby() > rubies && player.IsHome()); ++round) {
    if (round % 6 == 0) player.LookEverywhere();
    player.Play(5, [] {});
  }
  EXPECT_GT(game.User().LastRaid(), 0);
  EXPECT_GT(game.User().Ruby(), rubies);
  EXPECT_FALSE(App::Raid()->IsRaidEntered());
}

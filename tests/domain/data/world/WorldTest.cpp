/*
 * Checks how DataWorld finds rooms, names, music, levels and pay, and how raids, dungeons,
 * defences and challenges work out theirs. The fixture empties the world and stage tables and
 * fills in a small ladder, so each expected value can be worked out from the rows in its
 * constructor. Tests change columns of its two kept rows or make a mode's row of their own, then
 * build the object that reads them. Rates are in thousandths throughout.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataChallenge.h"
#include "domain/data/world/DataDefenceBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "engine/data/DataError.h"
#include "master/mode/ChallengeBattleMaster.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/mode/NoDieBossBattleMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"
#include "master/stage/StageBattleMaster.h"

namespace {
/// A ladder of two worlds, of twenty stages and of ten, and one world for the other modes with a single boss.
struct Worlds : testing::Test {
  Player player;
  // The kept rows: the first block of world 1 on difficulty 0, and world 500, whose WorldType the
  // tests rewrite to switch modes.
  Ref<WorldMaster> first, mode;

  Worlds() {
    // The shipped rows have to go first, or they would mix with the ladder and change its length
    // and its rooms.
    WorldMaster::GetDictionary().Clear();
    StageBattleMaster::GetDictionary().Clear();
    first = AddBlock(1, 1);
    AddBlock(1, 1)->Difficulty = 1;
    AddBlock(1, 2);
    AddBlock(2, 1);
    mode = AddBlock(500, 1, "Coin");
    // Index 0 is the room a parked player stands in; the others are boss rooms. Block 1 has gaps
    // between 3 and 10 on purpose for the lookup test, and world 2 has no boss room.
    for (int32_t index : {0, 1, 2, 3, 10}) AddStage(1, 1, index);
    for (int32_t index : {0, 1}) AddStage(1, 2, index);
    AddStage(2, 1, 0);

    auto boss = AddRow<EnemyMaster>("TestBoss");
    boss->Grade = "Boss";
    boss->HpMin = 1000, boss->HpMax = 5000;
    boss->AttackMin = boss->AttackMax = 20;
    auto wave = AddRow<StageWaveMaster>();
    wave->Monster1 = wave->Count1 = 1;
    auto arena = AddStage(500, 1, 1);
    arena->Monster1 = "TestBoss";
    arena->StageWaveKey = wave->Key = "TestBoss";
    // The boss reaches its HpMax of 5000 at this level, which the raid test relies on.
    SetConfig("EnemyPowMaxLevel", 99);
  }

  Ref<WorldMaster> AddBlock(int32_t world, int32_t index, const char* type = "Normal") {
    auto row = AddRow<WorldMaster>();
    row->World = world, row->Index = index, row->WorldType = type;
    // Gives each block of the ladder its own level, 11, 12 and 21, so a level tells which block
    // was used.
    row->LevelMax = 10 * world + index;
    return row;
  }
  Ref<StageBattleMaster> AddStage(int32_t world, int32_t group, int32_t index) {
    auto row = AddRow<StageBattleMaster>();
    row->World = world, row->GroupId = group, row->Index = index;
    // The prefab spells out its own place, so a test can read from the name which row was found.
    row->StagePrefab = Format("{0}.{1}.{2}", world, group, index);
    return row;
  }
  // Needs a room whose first wave has an enemy; in this fixture that is only world 500.
  static Ref<DataCharacterEnemy> BossOf(const DataWorld& world) {
    return world.DataStageBattle()->Wave()->GetWaves()[0]->Enemies()[0];
  }
};

TEST_F(Worlds, EachStageFindsItsRoomAndTheNext) {
  struct Row {
    int32_t world, stage, absolute;
    const char *boss, *next;
    bool isLast;
  };
  // Stages without a room of their own take rooms 1 to 3 in turn: 7 gets 1 and 9 gets 3, while 10
  // has its own. Stage 20 falls back to the only boss room of its block, and is last in its world
  // although another world follows.
  for (auto row : {Row{1, 2, 2, "1.1.2", "1.1.0", false},
                   {1, 7, 7, "1.1.1", "1.1.0", false},
                   {1, 9, 9, "1.1.3", "1.1.0", false},
                   {1, 10, 10, "1.1.10", "1.2.0", false},
                   {1, 11, 11, "1.2.1", "1.2.0", false},
                   {1, 20, 20, "1.2.1", "2.1.0", true},
                   {2, 10, 30, "", "", true}}) {
    SCOPED_TRACE(row.absolute);
    DataWorld world(row.world, row.stage, 0, true);
    EXPECT_EQ(world.DataStageBattle()->Master()->Index, 0);
    EXPECT_FALSE(world.IsBossStage());
    // A parked world starts in room 0 and moves to the boss room only through this call.
    world.SetBossStage();
    EXPECT_TRUE(world.IsBossStage());
    EXPECT_EQ(world.DataStage() ? world.DataStage()->StagePrefab() : "", row.boss);
    EXPECT_EQ(world.GetNextStagePrefab(), row.next);
    EXPECT_EQ(world.IsLastStage(), row.isLast);
    EXPECT_EQ(world.CurrentStage(), row.absolute);
    EXPECT_EQ(DataWorld::GetStageToWorld(row.absolute), (WorldStage{row.world, row.stage}));
  }
  // Numbers off the ladder still give a place: 73 lands on stage 3 of the last world. The
  // constructor, by contrast, throws for a stage past the twentieth.
  EXPECT_EQ(DataWorld::GetStageToWorld(0), (WorldStage{1, 10}));
  EXPECT_EQ(DataWorld::GetStageToWorld(73), (WorldStage{2, 3}));
  EXPECT_THROW(DataWorld(1, 21, 0, true), DataError);
}

TEST_F(Worlds, TheNameOfAStageTellsItsDifficulty) {
  EXPECT_EQ(DataWorld(1, 1, 0, false).WorldName(), "Stage 1-1");
  EXPECT_EQ(DataWorld(1, 1, 1, false).WorldName(), "Stage 1-1 Hard");
}

TEST_F(Worlds, ADefeatPaysByTheThirdOfTheStage) {
  // The second third is left without a group, so a progress of 0.5 pays nothing; a progress below
  // zero counts as the first third.
  first->GameOverReward1 = 11, first->GameOverReward3 = 33;
  DataWorld world(1, 1, 0, false);
  for (auto [progress, group] : {std::pair{-1.0f, 11}, {0.33f, 11}, {0.5f, 0}, {0.67f, 33}, {1.0f, 33}}) {
    auto drop = world.GetGameOverReward(progress);
    EXPECT_EQ(drop ? drop->GroupId() : 0, group) << progress;
  }
}

TEST_F(Worlds, TheMusicColumnNamesUpToThreePieces) {
  AddRow<GlobalConfigMaster>("BgmParkingStage")->ValueString = "idle";
  // The pieces stand for stage, boss and parking, and missing ones are filled by bgm_boss and the
  // configured "idle". Empty pieces are dropped, so in "a//b" the b moves up to the boss.
  for (auto [column, pieces] :
       {std::pair{"", " bgm_boss idle"}, {"a", "a bgm_boss idle"}, {"a//b", "a b idle"}, {"a/b/c", "a b c"}}) {
    first->Bgm = column;
    DataWorld world(1, 1, 0, true);
    EXPECT_EQ(world.Bgm() + " " + world.BgmBoss() + " " + world.BgmParking(), pieces);
  }
}

TEST_F(Worlds, OtherModesPayByTheirRowAndByThePlayersProgress) {
  mode->ExpMin = 100, mode->ExpMax = 101;
  DataWorld coins(mode, 2, 5);
  EXPECT_EQ(std::pair(coins.ClearCoin(), coins.ClearExp()), std::pair(100, 0));
  // Base coins follow the player's progress, here stage 2-5, and not the row of the mode.
  EXPECT_EQ(coins.BaseCoin(), DataWorld(2, 5, 0, true).BaseCoin());
  EXPECT_GT(coins.BaseCoin(), DataWorld::GetBaseCoin(1, 5));

  mode->WorldType = "League";
  EXPECT_EQ(DataWorld(mode, 2, 5).ClearExp(), 100);
  for (auto [world, stage] : {std::pair{1, 3}, {1, 13}, {2, 2}, {2, 5}}) {
    // The level stays at 11, that of the first block, even for a player in world 2, whose own
    // block has 21.
    EXPECT_EQ(DataWorld(mode, world, stage).DataStageBattle()->MaxLevel(), 11) << world << "-" << stage;
  }

  mode->WorldType = "NoDieBoss";
  auto rule = AddRow<NoDieBossBattleMaster>(1);
  // Too large for 32 bits, and the final 1 would be lost in a float.
  rule->BossHp = 9'000'000'001;
  // Read before the rate is set, to have the plain attack that 3000 must triple.
  const int64_t attack = BossOf(DataWorld(mode, 1, 1))->Atk();
  rule->BossAttackRate = 3000;
  EXPECT_EQ(BossOf(DataWorld(mode, 1, 1))->Hp(), 9'000'000'001);
  EXPECT_EQ(BossOf(DataWorld(mode, 1, 1))->Atk(), 3 * attack);
}

TEST_F(Worlds, ARaidRoomsBossIsTheSameForWeakAndStrongMembers) {
  mode->WorldType = "Raid";
  SetConfig("RaidAdjustLevelAdd", 3);
  auto doubled = New<EnemyReinforceMaster>();
  doubled->Hp = 1000;
  // At level 99 the boss has 5000 hit points, and the reinforcement adds 1000 thousandths: 10,000.
  // The logged defeat takes 2500 and leaves 7500.
  auto room = New<DataRaidBattleRoom>(1, 500, 1, 99, New<DataEnemyReinforceEntity>(doubled));
  auto defeat = New<DataRaidBattleNodeLog>();
  defeat->Status = int32_t(E_RaidBattleStatus::GameOver);
  defeat->BossDamage = 2500;
  room->AddLog(defeat, false);

  // The level is that of the member's block plus 3: 11 + 3 = 14 in world 1, 21 + 3 = 24 in world
  // 2. Only the level may differ, not the hit points.
  for (auto [lastWorld, lastStage, level] : {std::tuple{1, 1, 14}, {1, 9, 14}, {2, 1, 24}, {2, 10, 24}}) {
    DataWorld world(mode, lastWorld, lastStage, room);
    EXPECT_EQ(world.DataStageBattle()->MaxLevel(), level);
    BossOf(world)->ApplyLevel(level);
    EXPECT_EQ(std::pair(BossOf(world)->Hp(), BossOf(world)->RemainHp()), std::pair(10'000L, 7500L));
  }
}

TEST_F(Worlds, ADungeonPaysByKillsOrByTheBossesWounds) {
  auto level = New<DungeonBattleMaster>();
  level->RewardItemId = 20, level->RewardMin = 5, level->RewardMax = 15;
  struct Row {
    int32_t byKills, least, most, kills, clear, defeat;
  };
  // Kills place the reward between 5 and 15: 20 kills of 10 to 30 are halfway, so 10. Equal bounds
  // pay the least, and 1 of 4 kills gives 7.5, rounded to 8. Without kills a victory pays 15, and
  // a defeat pays by the wound: a quarter left means 750 of 1000, so 12.5, rounded to the even 12.
  for (auto row : {Row{1, 10, 30, 20, 10, 10},
                   {1, 10, 30, 5, 5, 5},
                   {1, 10, 30, 40, 15, 15},
                   {1, 10, 10, 40, 5, 5},
                   {1, 0, 4, 1, 8, 8},
                   {0, 0, 500, 0, 15, 15},
                   {0, 0, 1000, 0, 15, 12}}) {
    level->CheckRewardType = row.byKills, level->RewardCheckMin = row.least, level->RewardCheckMax = row.most;
    DataDungeonBattle dungeon(level);
    EXPECT_EQ(dungeon.GetClearReward(row.kills)[0]->ItemValue(), row.clear);
    EXPECT_EQ(dungeon.GetGameOverReward(0.25f, row.kills)[0]->ItemValue(), row.defeat);
  }
}

TEST_F(Worlds, DefenceRewardsRoundHalvesToEven) {
  auto level = New<DefenceBattleMaster>();
  level->RewardCheckMax = 10, level->RewardCountMax = 5;
  SetConfig("DefenceFastRewardRate", 500);
  DataDefenceBattle defence(level);
  // Half of the maximum per ten: 5 gives 2.5 and so 2, 7 gives 3.5 and so 4, and 99 is held at 5.
  // The fast reward is 500 thousandths of 5, again 2.
  EXPECT_EQ((std::vector{defence.GetReward(5), defence.GetReward(7), defence.GetReward(99), defence.GetFastReward()}),
            (std::vector{2, 4, 5, 2}));
}

TEST_F(Worlds, AChallengeIsOpenByItsDatesOrByThePlayersOwnTime) {
  struct Row {
    int64_t start, end, checkTime;
    int32_t checkType;
    int64_t created, now;
    bool isOpen;
  };
  const int64_t account = 150;
  // Both dates are inclusive, so 200 is open and 201 is not. With a checkTime of 50 the player's
  // own time counts: created at 190, it runs to 240, past the common end, but one created at 99,
  // before the start, never opens. Under checkType 1 it must not be created before the account's
  // 150.
  for (auto row : {Row{0, 0, 0, 0, 100, 5, true},
                   {100, 200, 0, 0, 0, 99, false},
                   {100, 200, 0, 0, 0, 200, true},
                   {100, 200, 0, 0, 0, 201, false},
                   {100, 200, 50, 0, 190, 240, true},
                   {100, 200, 50, 0, 190, 241, false},
                   {100, 200, 50, 0, 99, 110, false},
                   {0, 0, 0, 1, 149, 160, false},
                   {0, 0, 0, 1, 150, 160, true}}) {
    auto master = New<ChallengeBattleMaster>();
    master->Start = row.start, master->End = row.end;
    master->CheckTime = row.checkTime, master->CheckType = row.checkType;
    DataChallenge challenge(master, account, row.created);
    EXPECT_EQ(challenge.IsActive(row.now), row.isOpen) << row.created << " " << row.now;
    if (challenge.IsPeriod()) {
      // The end shown follows the same rule: 50 after creation if there is a checkTime, otherwise
      // the common end.
      EXPECT_EQ(challenge.GetEndTime().UnixSeconds(), row.checkTime ? row.created + 50 : 200);
    }
  }
}
}  // namespace

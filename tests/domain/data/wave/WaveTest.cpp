/*
 * Drives enemy waves from hand-made rows: when a group fires, which ready wave it picks, which
 * enemies a wave brings and when a stage counts as clear. The fixture shares one stage row;
 * AddWave puts waves into the table under the key that stage points to, and Room builds the battle
 * that reads them, so rows must be complete before Room is called. The first two tests skip the
 * room and drive a DataStageWaveGroup by hand, with Update before PickWave.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/ports/IWaveMonster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

namespace {
// A monster reduced to what a wave asks of it. IsDie stays false, so its death can be learned only
// from Dying.
struct FieldMonster : Object, IWaveMonster {
  bool IsDie() const override { return false; }
  Observable<>& OnDeathBegun() override { return Dying; }
  Subject<> Dying;
};

struct Wave : testing::Test {
  Player player;
  Ref<StageBattleMaster> stage = New<StageBattleMaster>();

  // Also points the stage at the shared key, without which Room would not find the row. The caller
  // fills the remaining columns through the returned reference.
  Ref<StageWaveMaster> AddWave(int32_t group, const char* condition = "Always") {
    auto row = AddRow<StageWaveMaster>();
    row->Key = stage->StageWaveKey = "TestWaves";
    row->Group = group;
    row->ConditionType = condition;
    return row;
  }
  Ref<DataStageRoomBattle> Room(int32_t place = 1) {
    auto world = New<WorldMaster>();
    // Rates are in thousandths: ordinary enemies get twice their hit points, bosses three times.
    world->HpRate = 2000, world->BossHpRate = 3000;
    return New<DataStageRoomBattle>(stage, world, DataStageRoomBattle::Levels{1, 1}, place);
  }

  /// The times at which the group fires in ten seconds of half-second frames, with a kill in each.
  static std::vector<float> Firings(DataStageWaveGroup& group) {
    std::vector<float> times;
    // Frame n is at n/2 seconds and reports n kills, so 21 frames cover 0 to 10 seconds with both
    // ends.
    for (int32_t frame = 0; frame <= 20; ++frame) {
      float time = float(frame) / 2;
      if (!group.Update(time, 0.5f, 0, frame, {}, {})) continue;
      group.PickWave()->Active({});
      times.push_back(time);
    }
    return times;
  }
};

TEST_F(Wave, FiresByWindowConditionDelayCooldownAndLimit) {
  struct Row {
    const char* condition;
    // Start and end are in seconds, delay and cooltime in milliseconds. An end equal to the start
    // leaves the window open, and a limit of 0 sets no limit.
    int32_t value, start, end, delay, cooltime, limit;
    std::vector<float> times;
    bool isUsed;
  };
  // A cooltime of 2900 after a firing at 2 is over at 4.9, so the next frame, 5, fires. KillOver 6
  // holds from frame 6, at 3 seconds; the delay of 1900 moves that to 4.9, again frame 5.
  for (auto& row : {Row{"Always", 0, 2, 2, 0, 2900, 0, {2, 5, 8}, false},
                    {"Always", 0, 2, 5, 0, 2900, 0, {2, 5}, true},
                    {"Always", 0, 0, 0, 0, 1000, 2, {0, 1}, true},
                    {"KillOver", 6, 0, 0, 1900, 0, 1, {5}, true},
                    {"KillUnder", 1, 0, 0, 0, 0, 0, {0, 0.5f}, false},
                    {"NotClearGroup", 9, 0, 0, 0, 0, 0, {0}, true},
                    {"NotStartGroup", 9, 0, 0, 0, 3900, 0, {0, 4, 8}, false},
                    {"ClearGroup", 9, 0, 3, 0, 0, 0, {}, false}}) {
    SCOPED_TRACE(row.condition);
    auto master = New<StageWaveMaster>();
    master->ConditionType = row.condition, master->ConditionValue = row.value;
    master->Start = row.start, master->End = row.end;
    master->StartDelay = row.delay, master->Cooltime = row.cooltime, master->LimitCount = row.limit;
    DataStageWaveGroup group(1, {master});
    EXPECT_EQ(Firings(group), row.times);
    // Used means finished, not merely fired: the first row fires three times and is not used,
    // while the second is, its window having closed at 5.
    EXPECT_EQ(group.IsAnyUsed(), row.isUsed);
  }
}

TEST_F(Wave, ReadyWavesTakeTurnsOrShareAChance) {
  auto first = AddWave(1), second = AddWave(1);
  // Gives the wave's position counted from 1, and 0 when the group picked none.
  auto pick = [&](DataStageWaveGroup& group) {
    group.Update(0, 1, 0, 0, {}, {});
    auto wave = group.PickWave();
    return wave ? 1 + group.Waves().IndexOf(wave) : 0;
  };
  DataStageWaveGroup turns(1, {first, second});
  EXPECT_EQ((std::vector{pick(turns), pick(turns), pick(turns)}), (std::vector{1, 2, 1}));
  EXPECT_EQ(turns.Waves()[1]->ActiveCount(), 2) << "the one passed over counts a firing";

  // Each Prob is a share of 1000, so 300 and 200 leave 500 for no wave at all.
  first->Prob = 300, second->Prob = 200;
  DataStageWaveGroup chances(1, {first, second});
  int32_t picks[3] = {};
  for (int i = 0; i < 10'000; ++i) ++picks[pick(chances)];
  // The spread of 10,000 such draws is about 50, so a margin of 300 practically never fails by
  // chance.
  EXPECT_NEAR(picks[0], 5000, 300);
  EXPECT_NEAR(picks[1], 3000, 300);
  EXPECT_EQ(chances.Waves()[1]->ActiveCount(), picks[1]);
}

TEST_F(Wave, SlotsBringColumnsSpecialEnemiesAndReapers) {
  for (auto key : {"A", "B", "C", "Reaper"}) {
    auto enemy = AddRow<EnemyMaster>(key);
    enemy->Key = key;
    enemy->HpMin = 10;
  }
  EnemyMaster::Get("C")->Grade = "Boss";
  AddRow<GlobalConfigMaster>("DathReaper_0")->ValueString = "Reaper";
  // Place 5 takes the second name of "A/B/C". Slot 11 goes through SpMon in turn, A, B, A, one
  // enemy per wave despite a count of 2.
  stage->Monster1 = "A/B/C", stage->Monster4 = "C", stage->SpMon = "A/B";
  stage->BossHp = 1500, stage->BossAttack = 500;

  struct Row {
    const char* condition;
    int32_t slot;
    const char* enemies;
  };
  // The number is the expected hit points, from a base of 10: B doubles to 20, the boss C gets 10
  // × 3 × 1.5 = 45, and the reaper keeps 10. Slot 99 brings reapers only under TimeOver.
  const Row cases[] = {{"Always", 1, "B20 B20 "}, {"Always", 3, ""},      {"Always", 4, "C45 C45 "},
                       {"Always", 11, "A20 "},    {"Always", 11, "B20 "}, {"Always", 11, "A20 "},
                       {"Always", 12, ""},        {"Always", 99, ""},     {"TimeOver", 99, "Reaper10 Reaper10 "}};
  for (auto& row : cases) {
    auto wave = AddWave(1, row.condition);
    wave->Monster2 = row.slot, wave->Count2 = 2;
  }
  auto waves = Room(5)->Wave()->GetWaves();
  for (size_t i = 0; i < std::size(cases); ++i) {
    std::string enemies;
    for (auto& enemy : waves[i]->Enemies()) enemies += enemy->Master()->Key + std::to_string(enemy->Hp()) + " ";
    EXPECT_EQ(enemies, cases[i].enemies) << i;
  }
}

TEST_F(Wave, TheWorldsOwnElitesComeInPlaceOfThoseThatAreDrawn) {
  AddRow<EnemyMaster>("A")->HpMin = 10;
  stage->Monster1 = "A";
  auto reinforce = [](const char* key, int32_t hp) {
    auto row = AddRow<EnemyReinforceMaster>();
    row->Key = key, row->ProbWeight = 1, row->Hp = hp;
  };
  // Two equal rows under one key make this a draw; "Certain" has a single row, and that one is not
  // replaced by the world's.
  for (int32_t hp : {1000, 1000}) reinforce("Drawn", hp);
  reinforce("Certain", 2000);
  reinforce("OfWorld", 3000);

  auto hitPoints = [&](const char* wave, int32_t prob) {
    // Without this the first wave would still be the one added by an earlier call.
    StageWaveMaster::GetDictionary().Clear();
    auto row = AddWave(1);
    row->Monster1 = 1, row->Count1 = 200, row->Reinforce = wave;
    auto world = New<WorldMaster>();
    world->ReinforceId = "OfWorld", world->ReinforceProb = prob;
    int64_t sum = 0;
    auto room = New<DataStageRoomBattle>(stage, world, DataStageRoomBattle::Levels{1, 1}, 1);
    for (auto& enemy : room->Wave()->GetWaves().First()->Enemies()) sum += enemy->Hp();
    return double(sum) / 200;
  };
  EXPECT_EQ(hitPoints("Drawn", 0), 20);
  EXPECT_EQ(hitPoints("Drawn", 1000), 40);
  // Each enemy has 20 or 40, so an average near 30 shows that the chance is taken per enemy; one
  // draw for the whole wave would give 20 or 40.
  EXPECT_NEAR(hitPoints("Drawn", 500), 30, 4);
  EXPECT_EQ(hitPoints("Certain", 1000), 30);
  EXPECT_EQ(hitPoints("", 1000), 10);
}

TEST_F(Wave, AStageIsClearWhenItsLimitedGroupsAreDeadOrGone) {
  AddWave(7)->LimitCount = 1;
  AddWave(2);
  AddWave(9, "TimeOver")->LimitCount = 1;
  auto manager = Room()->Wave();
  // Only group 7 remains to be beaten: group 2 has no limit and group 9 waits for TimeOver. The
  // assertion guards the index below.
  ASSERT_EQ(manager->GetRemainWaves().Count(), 1);
  EXPECT_FALSE(manager->IsClear(100));

  auto dying = New<FieldMonster>(), vanishing = New<FieldMonster>();
  auto wave = manager->GetRemainWaves()[0];
  wave->Active({dying, vanishing});
  EXPECT_EQ(manager->GetStartGroups().Items(), std::vector{7});
  dying->Dying.Send();
  EXPECT_EQ(wave->GetMonsters().Count(), 1);
  EXPECT_FALSE(manager->IsClear(100));
  EXPECT_EQ(manager->GetNotClearWaves(100).Count(), 1);

  // The wave holds its monsters weakly, so letting go of the last reference takes this one off the
  // field without a death.
  vanishing = nullptr;
  EXPECT_TRUE(manager->IsClear(0));
  EXPECT_EQ(manager->GetClearGroups().Items(), (std::vector{7, 2}));
}

TEST_F(Wave, AStageOfEndlessWavesIsClearWhenTheLastEnds) {
  AddWave(1)->End = 30;
  AddWave(2)->End = 20;
  auto manager = Room()->Wave();
  // The latest end decides, 30 and not 20, and the moment itself already counts as clear.
  EXPECT_FALSE(manager->IsClear(29.9f));
  EXPECT_TRUE(manager->IsClear(30));
}
}  // namespace

/*
 * Builds the game's objects from the rows of the shipped tables and checks that what comes out can
 * be used: readable texts, positive hit points, rewards that are not empty. The first test runs
 * the five Check functions once per language, while a log listener turns logged errors into
 * failures. The others compare rows with one another across levels, waves and stages, so that a
 * value which falls, stalls or wraps is noticed. The helpers report through SCOPED_TRACE and row
 * keys, which is how a failure is traced to its row.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <regex>
#include <set>

#include "domain/Player.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/drop/DataBattleFieldDrop.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "domain/data/enemy/DataEnemySummon.h"
#include "domain/data/enemy/StageMasterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/wave/DataStageWave.h"
#include "domain/data/wave/DataStageWaveGroup.h"
#include "domain/data/wave/DataStagwWaveGroupManager.h"
#include "domain/data/world/DataChallenge.h"
#include "domain/data/world/DataDefenceBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "engine/core/Log.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/E_EnemySpecialSkill.h"
#include "master/define/E_Language.h"
#include "master/item/BattleFieldDropMaster.h"
#include "master/item/DropMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/mode/ChallengeBattleMaster.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/EnemyReinforceMaster.h"
#include "master/stage/EnemySpecialSkillMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/StageWaveMaster.h"
#include "master/text/Localize.h"

namespace {
// The upper end of the level range tried below. For equipment it is added to the row's MaxLevel,
// so the level asked for lies beyond the table's own limit.
constexpr int32_t TopLevel = 999;

void ExpectReadable(const std::string& text) {
  // Refuses a text that is nothing but a bracketed key, a placeholder such as {0 left unfilled, a
  // doubled <<, and nan or inf as whole words. "[Rare] Sword" passes, since the brackets must
  // enclose the entire text.
  static const std::regex unfilled(R"(^\[\w*\]$|\{\d|<<|\b(nan|NaN|inf)\b)");
  EXPECT_FALSE(text.empty() || std::regex_search(text, unfilled)) << '"' << text << '"';
}

void CheckEnemyRows() {
  // Works on a copy, because the null added next, meaning no reinforcement, must not get into the
  // shared table.
  auto reinforcements = EnemyReinforceMaster::GetList().Copy();
  reinforcements.Add(nullptr);
  for (auto& row : EnemyMaster::GetList()) {
    SCOPED_TRACE(row->Key);
    for (int32_t level : {1, TopLevel}) {
      for (auto& reinforcement : reinforcements) {
        // A new enemy for each reinforcement, so that their effects do not pile up.
        DataCharacterEnemy enemy(row, level);
        enemy.Reinforce(reinforcement);
        EXPECT_GT(enemy.Hp(), 0);
        EXPECT_GE(enemy.Atk(), 0);
        EXPECT_GT(enemy.Scale(), 0);
        // Holds both ways: a filled Attack1 must give a skill, and an empty one must give none.
        EXPECT_EQ(bool(enemy.Skill1()), !row->Attack1.empty());
        // An enemy need not summon, but one that does must have somebody to call.
        EXPECT_TRUE(!enemy.Summon() || !enemy.Summon()->Enemies().empty());
      }
    }
    ExpectReadable(DataCharacterEnemy(row, 1).Name());
  }
  for (auto& row : EnemySpecialSkillMaster::GetList()) {
    DataEnemySpecialSkill skill(row);
    // Turning the parsed type back into text must give the column again, which a misspelt type
    // would not.
    EXPECT_EQ(ToText(skill.SpecialType()), row->SkillType);
    if (!row->NameKey.empty()) ExpectReadable(skill.Name());
  }
}

void CheckAttackRows() {
  for (auto& row : MissileScriptMaster::GetList()) EXPECT_TRUE(DataMissileScript(row->Key).IsValid());
  for (auto& row : MissileMaster::GetList()) {
    DataMissile missile(row);
    EXPECT_TRUE(missile.SpeedStart() >= 0 && missile.SkillRate() >= 0) << row->MissileId;
  }
  // Tries two corners: the lowest level with the lowest roll, and the top level with a roll of
  // 1000.
  for (auto [level, roll] : {std::pair{1, 0}, {TopLevel, 1000}}) {
    for (auto& row : MissilePropertyMaster::GetList()) {
      EXPECT_EQ(bool(DataMissileSkill(row, level, roll).TimeEffect()), !row->TimeEffectId.empty()) << row->SkillId;
    }
    for (auto& row : TimeEffectMaster::GetList()) {
      float time = DataTimeEffect(row, level, nullptr, roll).Time();
      // Infinity would pass the comparison with zero, hence the separate check that the time is
      // finite.
      EXPECT_TRUE(std::isfinite(time) && time >= 0) << row->SkillId;
    }
  }
}

void CheckWorld(const DataWorld& world) {
  SCOPED_TRACE(world.WorldName());
  ExpectReadable(world.WorldName());
  EXPECT_GT(world.BaseCoin(), 0);
  EXPECT_GT(world.BaseExp(), 0);
  EXPECT_TRUE(!world.FirstClearReward() || !world.FirstClearReward()->Rewards().empty());
  // Leaves only this function when the room is missing, since everything below reads through it;
  // the caller goes on with the next world.
  ASSERT_TRUE(world.DataStageBattle());

  int32_t enemies = 0;
  for (auto& wave : world.DataStageBattle()->Wave()->GetWaves()) {
    // Levels are applied before the enemies are counted, so each wave is also built at the room's
    // highest level. A single wave may be empty, but not all of them together.
    wave->ApplyLevel(world.DataStageBattle()->MaxLevel());
    enemies += wave->Enemies().Count();
  }
  EXPECT_GT(enemies, 0);

  // Whoever beats the boss at once would wait on an empty field for those who come later.
  auto& bosses = world.DataStageBattle()->Wave()->BossGroup();
  for (auto& wave : world.DataStageBattle()->Wave()->GetRemainWaves()) {
    // With a boss wave at 60 seconds, a wave that has to be beaten and starts at 90 fails here;
    // rooms without a boss group pass.
    EXPECT_TRUE(!bosses || wave->Start() <= bosses->Waves().First()->Start()) << wave->Group();
  }
}

void CheckWorldRows() {
  for (auto& row : WorldMaster::GetList()) {
    if (row->WorldType == "Normal") {
      // A block covers ten stages: index 1 has 1 to 10, index 2 has 11 to 20.
      for (int32_t stage = row->Index * 10 - 9; stage <= row->Index * 10; ++stage) {
        for (bool isParking : {true, false}) CheckWorld(DataWorld(row->World, stage, row->Difficulty, isParking));
      }
    } else if (row->WorldType == "Raid") {
      // A raid world has no room of its own in this check, so one is made for each of its stages
      // at the top level.
      for (auto& stage : StageBattleMaster::By<&StageBattleMaster::World>(row->World)) {
        CheckWorld(DataWorld(row, 1, 1, New<DataRaidBattleRoom>(1, row->World, stage->Index, TopLevel, nullptr)));
      }
    } else if (row->WorldType != "Dungeon") {
      // Dungeon worlds are left out here because the loop below builds them together with their
      // dungeon rows.
      CheckWorld(DataWorld(row, 1, 1));
    }
  }
  for (auto& row : DungeonBattleMaster::GetList()) {
    auto dungeon = New<DataDungeonBattle>(row);
    CheckWorld(DataWorld(WorldMaster::By<&WorldMaster::World>(row->WorldKey).First(), 1, 1, dungeon));
    ExpectReadable(dungeon->EntryItem()->Name());
    // Asks for the reward at the row's own upper mark, where it must come to something.
    EXPECT_GT(dungeon->GetClearReward(row->RewardCheckMax)[0]->ItemValue(), 0);
  }
  for (auto& row : DefenceBattleMaster::GetList()) EXPECT_GT(DataDefenceBattle(row).GetFastReward(), 0);
  for (auto& row : ChallengeBattleMaster::GetList()) {
    DataChallenge challenge(row, 0, 0);
    ExpectReadable(challenge.Title());
    ExpectReadable(challenge.Tip());
  }
}

void CheckDropRows() {
  for (auto& row : DropMaster::GetList()) {
    // The row is copied, so making the drop certain does not change the table for later checks.
    auto certain = New<DropMaster>(*row);
    // Chances are in thousandths; 1000 rules out an empty result by bad luck, so a failure means
    // the row has nothing to give.
    certain->DropProb = 1000;
    certain->TreasureCountMin = row->TreasureCountMax;
    auto [treasures, items] = DataDrop::Drop(certain);
    EXPECT_FALSE(treasures.empty() && items.empty()) << row->GroupKey;
  }
  for (auto& row : TreasureGroupMaster::GetList()) {
    // Asks for fifty at once and wants exactly fifty back, so a group that comes up short fails.
    EXPECT_EQ(TreasureGenerateSystem::GenerateByGroupId(row->GroupKey, 50).Count(), 50) << row->GroupKey;
  }
  for (auto& row : BattleFieldDropMaster::GetList()) {
    // Treasure rows are passed before ConvertItem is called; the others must lead to an item that
    // has a master row.
    EXPECT_TRUE(row->Type == "Treasure" || DataBattleFieldDrop::ConvertItem(row)->Master()) << row->Type;
  }
}

void CheckEquipRows() {
  for (auto& row : EquipMaster::GetList()) {
    SCOPED_TRACE(row->id);
    auto record = EquipGenerateSystem::Generate(1, row->id, row->id);
    // Taken before the same record is raised below; the order matters because both pieces come
    // from that one record.
    auto lowest = UserEquipModel(record, 0).DataEquip();
    record->Level = row->MaxLevel + TopLevel, record->OverLevel = 99, record->OverGrade = 3;
    auto highest = UserEquipModel(record, TopLevel).DataEquip();

    // Runs the same two checks over several getters: no stat is negative, and none is lower on the
    // raised piece than on the plain one.
    for (auto stat : {&DataEquip::Atk, &DataEquip::AtkSkill, &DataEquip::RecoveryHp, &DataEquip::MoveSpeed}) {
      EXPECT_GE(std::invoke(stat, lowest), 0);
      EXPECT_GE(std::invoke(stat, highest), std::invoke(stat, lowest));
    }
    EXPECT_GE(highest->Hp(), lowest->Hp());
    ExpectReadable(lowest->Name());
    for (auto& equip : {lowest, highest}) {
      for (auto& ability : equip->AbilitySkills()) ExpectReadable(ability->DescResult());
    }
    // The cast gives null for anything but a weapon, so other pieces skip the check of their
    // attack scripts.
    if (auto weapon = As<DataEquipWeapon>(lowest)) {
      EXPECT_TRUE(weapon->MissileBaseScripts().First()->IsValid() && weapon->MissileDashScript()->IsValid());
    }
  }
}

TEST(WorldRows, EveryRowBuildsAtItsLowestAndHighestLevelInEveryLanguage) {
  Player player;
  // Lives until the end of the test, so an error logged while any row is being built fails it,
  // even if the resulting object looks right.
  LogListener errors([](LogLevel level, std::string_view text) { EXPECT_NE(level, LogLevel::Error) << text; });
  // The language is shared by the whole program, so it is put back at the end for the tests that
  // follow.
  E_Language before = Localize::Language();
  for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
    SCOPED_TRACE(ToText(language));
    Localize::SetLanguage(language);
    CheckEnemyRows();
    CheckAttackRows();
    CheckWorldRows();
    CheckDropRows();
    CheckEquipRows();
  }
  Localize::SetLanguage(before);
}

TEST(WorldRows, EachLevelOfAPieceShowsAGain) {
  Player player;
  for (auto& row : EquipMaster::GetList()) {
    // Stops one short of MaxLevel, because each step also builds the piece at level + 1.
    for (int32_t level = 1; level < row->MaxLevel; ++level) {
      const auto now = CharacterStatusEntityExtension::GetMainEntity(DataEquip::Create(row->id, level));
      if (!now) break;  // a rune
      const auto next = CharacterStatusEntityExtension::GetMainEntity(DataEquip::Create(row->id, level + 1));
      // Strictly greater, so two neighbouring levels with the same value fail as well.
      EXPECT_GT(next->ValueLong(), now->ValueLong()) << row->id << " from level " << level;
    }
  }
}

TEST(WorldRows, WavesCallEachEnemyOfTheirStageAndNobodyElse) {
  // Numbers in a wave's monster columns: 11 calls the stage's SpMon, and from 99 on they call
  // reapers.
  constexpr int32_t special = 11, reaper = 99;
  Player player;
  for (auto& row : StageBattleMaster::GetList()) {
    SCOPED_TRACE(Format("{0}-{1}-{2}, waves {3}", row->World, row->GroupId, row->Index, row->StageWaveKey));
    // Gathers the numbers called by all waves of the stage, to be held against its columns
    // afterwards.
    std::set<int32_t> called;
    for (auto& wave : StageWaveMaster::By<&StageWaveMaster::Key>(row->StageWaveKey)) {
      for (int32_t number : {wave->Monster1, wave->Monster2, wave->Monster3}) {
        called.insert(number);
        // Numbers between the two, 12 to 98, belong to nobody, and reapers may come only in
        // TimeOver waves.
        EXPECT_TRUE(number <= special || (number >= reaper && wave->ConditionType == "TimeOver")) << number;
      }
    }
    int32_t number = 0;
    for (auto* enemy : StageMasterExtension::MonsterColumns(*row)) {
      // Columns are numbered from 1. The comparison fails both for an enemy that no wave calls and
      // for a call to an empty column.
      EXPECT_EQ(!enemy->empty(), called.contains(++number)) << number << *enemy;
    }
    EXPECT_TRUE(row->SpMon.empty() || called.contains(special)) << row->SpMon;
  }
}

TEST(WorldRows, NoEnemyFallsBehindTheOthersInLateStages) {
  constexpr int32_t early = 99, late = 9900;
  Player player;
  // Gives how many times hit points and attack grow from the early level to the late one. As these
  // are ratios, an enemy's starting strength drops out; the conversion to double keeps their
  // fractions.
  auto growth = [&](const std::string& key) {
    const DataCharacterEnemy before(EnemyMaster::Get(key), early), after(EnemyMaster::Get(key), late);
    return std::pair(double(after.Hp()) / double(before.Hp()), double(after.Atk()) / double(before.Atk()));
  };
  // Goblin is the yardstick: if its health grows 200 times, the others must grow between 180 and
  // 220 times.
  const auto [health, attack] = growth("Goblin");
  for (auto& row : EnemyMaster::GetList()) {
    const auto [itsHealth, itsAttack] = growth(row->Key);
    EXPECT_NEAR(itsHealth / health, 1, 0.1) << row->Key;
    EXPECT_NEAR(itsAttack / attack, 1, 0.1) << row->Key;
  }
}

/// What the stage's numbers come to: coins, experience, a large pack of coins, a price in coins, and its enemies.
std::vector<double> NumbersOf(const DataWorld& world, Player& player) {
  // Comes first because the coin pack and the price are not handed the world; the player's last
  // stage is what ties them to it.
  player.User()->UpdateLastStage(world.World(), world.StageIndex());
  // The order is fixed, since the caller compares two of these lists position by position.
  std::vector<double> numbers{double(world.BaseCoin()),
                              double(world.BaseExp()),
                              double(world.ClearCoin()),
                              double(world.ClearExp()),
                              double(DataRewardGroup(3103).Rewards().First()->ItemValue()),
                              double(player.User()->GetStageCoinForLastWorld(400))};
  const auto& stage = *world.DataStageBattle();
  // Moves from the lowest to the highest level with the stage: between 100 and 200, stage 5 gives
  // 150 and stage 10 gives 200. Multiplying before dividing keeps the whole-number division from
  // dropping the share to zero.
  const int32_t level = stage.MinLevel() + (stage.MaxLevel() - stage.MinLevel()) * world.StageIndex() / 10;
  for (const char* key : {"Goblin", "NightEater", "DeathReaper"}) {
    DataCharacterEnemy enemy(EnemyMaster::Get(key), level);
    numbers.insert(numbers.end(), {double(enemy.Hp()), double(enemy.Atk())});
  }
  return numbers;
}

TEST(WorldRows, NumbersRiseToTheLastStageOfHardWithoutWrapping) {
  Player player;
  for (int32_t difficulty : {0, 1}) {
    // Both start afresh for each difficulty; -1 lets the first world begin at any level from 0 up.
    int32_t lastLevel = -1;
    std::vector<double> before;
    for (int32_t stage = 1; stage <= DataWorld::GetStageTotalCount(10); ++stage) {
      auto [world, index] = DataWorld::GetStageToWorld(stage);
      const DataWorld boss(world, index, difficulty, false);
      SCOPED_TRACE(Format("{0}-{1}, difficulty {2}", world, index, difficulty));
      auto now = NumbersOf(boss, player);
      // The list is empty at the first stage, so nothing is compared there. A number that wrapped
      // around would show as a fall.
      for (size_t i = 0; i < before.size(); ++i) EXPECT_GE(now[i], before[i]) << i;
      before = now;
      // Levels are compared once per world, at its first stage: the world must begin above the
      // highest level of the one before it.
      if (index > 1) continue;
      EXPECT_GT(boss.DataStageBattle()->MinLevel(), lastLevel);
      lastLevel = boss.DataStageBattle()->MaxLevel();
      // On hard, the same world must also begin at a higher level than on normal.
      if (difficulty > 0)
        EXPECT_GT(boss.DataStageBattle()->MinLevel(), DataWorld(world, index, 0, false).DataStageBattle()->MinLevel());
    }
  }
}
}  // namespace

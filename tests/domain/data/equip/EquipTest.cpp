/*
 * Checks how a piece of equipment turns its master row, its level and its saved skills into stats
 * and abilities. The fixture fills small level tables and one ring row by hand, so expected
 * numbers can be worked out from them, and tests adjust that shared row before they build a piece.
 * The last test does without the fixture and compares the runes of the master tables, grade by
 * grade, by the strength that equal dust buys.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/growth/SimpleLevelTableMaster.h"

namespace {
struct Equip : testing::Test {
  Player player;
  Ref<EquipMaster> row = New<EquipMaster>();

  // Members are built before this body runs, so the player and the row exist when the tables are
  // replaced. The level table cache is cleared too, or it could answer from tables read earlier.
  Equip() {
    SimpleLevelTableMaster::GetDictionary().Clear();
    App::LevelTable()->Clear();
    // Values are thousandths: 500 adds half of a stat. The next groups differ in both Value and
    // Custom1, so a result shows which of them was used.
    for (int32_t group : {4001, 4002, 4003, 4004}) AddLevel(group, 1, 500);
    for (int32_t group : {5001, 5002, 5003, 5004}) AddLevel(group, 1, 100 * (group - 5000), group - 5000);
    for (int32_t level : {1, 2, 3}) AddLevel(7770, level, 10 * level);
    SetConfig("EquipPowCommon", 1);
    SetConfig("EquipRubyUpgradePriceTable", 7770);
    for (int32_t id = 1; id <= 9; ++id) AddRow<EquipSkillMaster>(id)->id = id;
    EquipSkillMaster::GetDictionary().Remove(8);

    row->EquipType = "Ring";
    row->MaxLevel = 100, row->MaxLevelForDesign = 101;
  }

  void AddLevel(int32_t group, int32_t level, int32_t value, int32_t custom = 0) {
    auto line = AddRow<SimpleLevelTableMaster>();
    line->GroupKey = group, line->Level = level, line->Value = value, line->Custom1 = custom;
  }
  static List<Ref<UserEquipSkill>> Saved(std::initializer_list<int32_t> ids) {
    List<Ref<UserEquipSkill>> skills;
    for (int32_t id : ids) {
      skills.Add(New<UserEquipSkill>());
      skills.Last()->SkillId = id;
    }
    return skills;
  }
};

TEST_F(Equip, StatsStandAtTheCappedLevelPlusOverAndAddedLevels) {
  row->AttackMin = 1, row->AttackMax = 101;
  // Attack runs from 1 to 101 over 101 design levels, so it equals the level that counts. Level
  // 120 is cut to the cap of 100, and 3 over levels and 2 added ones make 105.
  auto ring = New<DataEquip>(row, 120, 1, 0, 3, 0);
  ring->AddLevelByEquipSkill(2);
  EXPECT_EQ(ring->Atk(), 105);
  ring->SetAddMaxLevel(10);
  EXPECT_EQ(ring->Atk(), 115);
  ring->AddLevelByEquipSkill(-5);
  ring->UpdateLevel(-7, 3);
  EXPECT_EQ(ring->Atk(), 3);
  // The first three levels of table 7770 cost 10 + 20 + 30.
  EXPECT_EQ(ring->GetUsedRuby(), 60);

  row->MaxLevel = 1;
  EXPECT_EQ(DataEquip(row, 1, 1, 50, 0, 0).MaxLevel(), 1);
}

TEST_F(Equip, OverLevelAndOverGradeAreBothSharesOfThePlainStats) {
  row->HpMin = row->HpMax = row->AttackMin = row->AttackMax = row->AttackSkillMin = row->AttackSkillMax = 1000;
  row->RecoveryHpMin = row->RecoveryHpMax = 1000;
  struct Row {
    const char* type;
    int32_t bootsRecover;
    std::vector<int64_t> stats;
  };
  // Both shares are taken from the plain 1000: a weapon has 1000 + 500 + 100 = 1600, where
  // multiplying them would give 1650. For boots the config decides between group 5003 on Hp and
  // group 5004 on recovery.
  for (auto& each : {Row{"Weapon", 0, {1600, 1500, 1500, 1500, 1, 0, 0, 0}},
                     {"Helmet", 0, {1500, 1700, 1500, 1500, 0, 2, 0, 0}},
                     {"Armor", 0, {1500, 1500, 1800, 1500, 0, 0, 3, 0}},
                     {"Boots", 0, {1500, 1500, 1800, 1500, 0, 0, 0, 3}},
                     {"Boots", 1, {1500, 1500, 1500, 1900, 0, 0, 0, 4}},
                     {"Ring", 0, {1500, 1500, 1500, 1500, 0, 0, 0, 0}}}) {
    row->EquipType = each.type;
    SetConfig("OverLevelBootsHpRecovery", float(each.bootsRecover));
    DataEquip piece(row, 1, 1, 0, 1, 1);
    piece.UpdateLevel();
    EXPECT_EQ((std::vector<int64_t>{piece.Atk(), piece.AtkSkill(), piece.Hp(), piece.RecoveryHp(), piece.Critical(),
                                    piece.CriticalSkill(), piece.DamageReduce(), piece.MoveSpeed()}),
              each.stats)
        << each.type;
  }
  // Group 4999 has no lines. The bonus must then be 0, not the INT32_MAX that an empty level group
  // answers with.
  EXPECT_EQ(DataEquip(row, 1, 1, 0, 0, 0).GetBonus(1, 4003, 4001, 4002, 4999).Hp, 0);
}

TEST_F(Equip, AbilitiesKeepTheirOrderAndPlaces) {
  row->HiddenEquipSkill2 = 7;
  auto change = New<UserEquipChangeSkill>();
  change->Index = 2, change->SkillId = 9;
  auto ring = New<DataEquip>(row, 1, 1, 0, 0, 0);

  for (auto [abyss, expected] : {std::pair{1, "1@0 9@2 locked changed 6@2 over 3@0 5@1 over 7@1 over "},
                                 {0, "1@0 9@2 locked changed 3@0 5@1 over 7@1 over "}}) {
    SetConfig("AbyssSystem", float(abyss));
    // Skills 8 and 0 have no row and drop out, yet those behind them keep their index: 5 stays at
    // 1, and the change for index 2 still meets skill 2 and puts 9 there. Skill 6 is listed only
    // while AbyssSystem is on.
    ring->SetUserSkill(Saved({1, 8, 2}), Saved({3}), Saved({0, 5}), {change}, Saved({6}));
    std::string abilities;
    for (auto& ability : ring->AbilitySkills()) {
      abilities += Format("{0}@{1} {2}{3}{4}", ability->EquipSkillId(), ability->SkillIndex(),
                          ability->IsLock() ? "locked " : "", ability->IsChangeSkill() ? "changed " : "",
                          ability->IsOverSkill() ? "over " : "");
    }
    EXPECT_EQ(abilities, expected);
  }
}

TEST_F(Equip, WhatAPieceTakesIsListedBesideWhatItGives) {
  row->AttackMin = row->AttackMax = 40, row->AttackSpeedMin = row->AttackSpeedMax = -25;
  std::string list;
  // Zero stats are left out, but negative ones have to stay, so a test for values above zero would
  // lose the speed.
  for (auto& stat : CharacterStatusEntityExtension::GetStatusEntities(New<DataEquip>(row, 1, 1, 0, 0, 0)))
    list += Format("{0} {1}, ", ToText(stat->Type()), stat->ValueLong());
  EXPECT_EQ(list, "Attack 40, AttackSpeed -25, ");
}

TEST_F(Equip, OnlyTheAbilitiesOfRunesGrow) {
  for (auto [type, level] : {std::pair{"Rune", 7}, {"Ring", 1}}) {
    row->EquipType = type;
    auto piece = New<DataEquip>(row, 3, 1, 0, 0, 0);
    piece->SetUserSkill(Saved({1}), {}, {}, nullptr, {});
    // The skills are already set here, so both calls must pass the new level on to them: 5 + 2 = 7
    // for a rune.
    piece->UpdateLevel(5, 0);
    piece->AddLevelByEquipSkill(2);
    EXPECT_EQ(piece->MainSkills()[0]->Level(), level);
  }
}

TEST_F(Equip, AnAbilityRolledWhileWornCountsThePiecesOwnLevel) {
  auto ring = New<DataEquip>(row, 3, 1, 0, 0, 0);
  ring->AddLevelByEquipSkill(2);
  ring->SetUserSkill(Saved({1}), {}, {}, nullptr, {});
  EXPECT_EQ(ring->MainSkills()[0]->EquipLevel(), 3);
}

/// Thousandths that the rune adds to its stat once so much dust has gone into its levels.
int32_t StrengthFor(int32_t dust, const Ref<EquipMaster>& rune) {
  const auto prices =
      App::LevelTable()->Get(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneLevelTable) + rune->Grade);
  // Sum(n) is the price of levels 1 to n together and buys level n + 1. With prices 10 and 20, 29
  // dust stops at level 2, since Sum(2) is 30.
  int32_t level = 1;
  while (level < rune->MaxLevel && prices->Sum(level) <= dust) ++level;
  const DataStatusSkillGroup stats(EquipSkillMaster::Get(rune->StartEquipSkill1)->SkillId);
  return DataStatusSkill("Rune", stats.Skills()[0], level, 0, 1).SkillValue();
}

TEST(Runes, ABetterOneIsNeverWeakerForTheSameDust) {
  Player player;
  int32_t compared = 0;
  for (auto& better : EquipMaster::By<&EquipMaster::EquipType>("Rune")) {
    if (better->Grade == 1) continue;
    // Relies on the grades of a rune having consecutive ids, which the next assertion confirms.
    const Ref<EquipMaster> lesser = EquipMaster::Get(better->id - 1);
    ASSERT_EQ(lesser->Grade, better->Grade - 1);
    for (int32_t dust = 0; dust < 20'000; dust += 5)
      ASSERT_GE(StrengthFor(dust, better), StrengthFor(dust, lesser)) << better->id << " with " << dust << " dust";
    EXPECT_GT(StrengthFor(20'000, better), StrengthFor(20'000, lesser)) << better->id;
    ++compared;
  }
  // Without this the test would pass if no rune above grade 1 were found.
  EXPECT_GT(compared, 0);
}
}  // namespace

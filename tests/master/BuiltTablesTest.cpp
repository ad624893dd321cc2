/*
 * Checks the built master tables against the code that reads them, after UseBuiltTables has set
 * them up for the test. One test reads every listed table, and another makes sure that writing
 * during a run doesn't touch the built files. The others check rules that rows have to keep among
 * themselves, so a change of the data can fail here as well as a change of the code.
 */
#include "BuiltTables.h"

#include "framework/DeviceFixture.h"
#include "master/Tables.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/MainSkillMaster.h"

TEST_F(DeviceTest, TheGameReadsAllTablesThatWereBuilt) {
  UseBuiltTables();
  for (const MasterTable& table : Tables::All()) {
    auto bytes = MasterLoader::LoadBytes(table.Name);
    ASSERT_TRUE(bytes) << table.Name;
    EXPECT_NO_THROW((void)table.Read(*bytes)) << table.Name;
  }
  // One value in the form that each reader takes.
  EXPECT_EQ(GlobalConfigMaster::GetInt(E_GlobalConfig::TargetHpHigh), 1);
  // One key holds a whole number and a fraction side by side, 1 and 2.5; neither is converted from
  // the other.
  EXPECT_EQ(GlobalConfigMaster::GetFloat(E_GlobalConfig::TargetHpHigh), 2.5f);
  EXPECT_EQ(GlobalConfigMaster::GetFloat(E_GlobalConfig::ChatMaxCount), 99);
}

TEST_F(DeviceTest, WhatARunWritesLeavesTheBuiltTablesAlone) {
  namespace fs = std::filesystem;
  UseBuiltTables();
  const fs::path own = MasterLoader::PathOf("PetMaster");
  const fs::path built = fs::path(Files::PackageFolder()).parent_path() / "store/Master" / own.filename();
  // This asks whether both paths lead to the same file, not whether the contents match. At first
  // the run's path is a link to the built table, and Write must replace that link instead of
  // writing through it.
  ASSERT_TRUE(fs::equivalent(own, built));
  ASSERT_TRUE(Files::Write(own, *Files::Read(own)));  // the same again: all other runs read the built one, too
  EXPECT_FALSE(fs::equivalent(own, built));
}

TEST_F(DeviceTest, HeroesAndChoicesOfAbilitiesAreFoundByGroupAndLevel) {
  UseBuiltTables();
  for (auto& hero : HeroMaster::GetList()) EXPECT_EQ(HeroMaster::GetByGroupKey(hero->GroupKey, hero->Grade), hero);
  EXPECT_FALSE(HeroMaster::GetByGroupKey(HeroMaster::GetList()[0]->GroupKey, 99));

  using Choices = RandomAbilityLevelTableMaster;
  int32_t secondLevel = Choices::GetList(E_RandomAbilityTableType::Default)[1]->Level;
  // The list holds the choices up to the given level: none at 0, one just below the second
  // choice's level, and two from that level on. Taking the level from the table keeps this
  // independent of its numbers.
  for (auto [level, count] : {std::pair{0, 0}, {secondLevel - 1, 1}, {secondLevel, 2}}) {
    EXPECT_EQ(Choices::GetList(level, E_RandomAbilityTableType::Default).Count(), count) << level;
  }
  EXPECT_EQ(Choices::GetTutorial(1)->Level, 1);
  EXPECT_FALSE(Choices::GetTutorial(1000));
}

TEST_F(DeviceTest, ASkillCardNeverLooksLikeAnAbility) {
  UseBuiltTables();
  std::map<std::string, std::string> abilities;
  for (auto& ability : EquipSkillMaster::GetList()) {
    if (ability->RandomAbilityType != 0) abilities.emplace(ability->Icon, ability->Name);
  }
  // Without any ability the first check below would pass for every card and prove nothing.
  ASSERT_FALSE(abilities.empty());
  for (auto& card : MainSkillMaster::GetList()) {
    EXPECT_FALSE(abilities.contains(card->Icon)) << card->Key << " looks like " << abilities[card->Icon];
    EXPECT_EQ(card->Icon, EquipSkillMaster::Get(card->EquipSkill)->Icon) << card->Key;
  }
}

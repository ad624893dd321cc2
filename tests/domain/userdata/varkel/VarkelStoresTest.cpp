/*
 * Buys levels in the upgrade lines and follows their total into the level caps, the ability level
 * and the number of open slots. Further tests store trait sets with locks, and reset the lines to
 * see the price paid back. Models are again working copies: a change counts for others once Update
 * has stored it.
 */
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityRepository.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeRepository.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/growth/VarkelUpgradeMaster.h"

TEST(HeroPoints, TheTotalLevelRaisesCapsAndOpensAbilities) {
  Player player;
  ReplaceRows<VarkelUpgradeLevelMaster>(&VarkelUpgradeLevelMaster::Index, R"([
      {"Index": 1, "NeedLevel": 10, "AddMaxLevel": 5},
      {"Index": 2, "NeedLevel": 20, "AddMaxLevel": 5},
      {"Index": 3, "NeedLevel": 30, "AddMaxLevel": 10}])");
  // The places open at ability levels 1, 3 and 5.
  for (int32_t place : {1, 2, 3}) SetConfig(Format("VarkelAbilitySlotLevel_{0}", place), 2 * place - 1);
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  auto abilities = New<UserVarkelAbilityUseCase>();
  auto set = abilities->GetModel(1);
  // Position 5 is stored like the others, but the cases below never open more than two.
  for (int32_t position : {0, 1, 5}) {
    auto skill = New<UserEquipSkill>();
    skill->SkillId = VarkelUpgradeMaster::Get(1)->EquipSkill;
    set->SetAbilities(position, skill);
  }
  abilities->Update(set);
  EXPECT_EQ(abilities->GetModel(1)->GetAbilities().Count(), 3);

  struct Case {
    int32_t line, bought, addMaxLevel, abilityLevel, open;
  };
  // The total grows to 9, 15 and 30, as purchases add up over all lines. The bonuses of the rows
  // reached are summed: none at 9, 5 at 15, and 5 + 5 + 10 = 20 at 30. The ability level goes 1,
  // 2, 3, and only level 3 opens the second place.
  for (auto [id, bought, addMaxLevel, abilityLevel, open] : {Case{1, 9, 0, 1, 1}, {2, 6, 5, 2, 1}, {1, 15, 20, 3, 2}}) {
    auto line = upgrades->GetModel(id);
    line->Upgrade(bought);
    upgrades->Update(line);
    EXPECT_EQ(upgrades->GetModel(3)->Data()->MaxLevel(), VarkelUpgradeMaster::Get(3)->MaxLevel + addMaxLevel);
    EXPECT_EQ(abilities->GetAbilityLevel(), abilityLevel);
    EXPECT_EQ(abilities->GetUnlockAbilitySlot(), open);
    EXPECT_EQ(abilities->GetOpenAbilities(1).Count(), open);
  }
}

TEST(HeroPoints, TraitSetsAreThoseOfTheTabsAndALockIsKeptOnlyWhenItIsStored) {
  Player player;
  auto abilities = New<UserVarkelAbilityUseCase>();
  EXPECT_EQ(abilities->GetAll().Select([](auto& set) { return set->Index(); }).Items(), (std::vector{0, 1, 2, 3}));

  auto set = abilities->GetModel(0);
  set->SetAbilities(0, New<UserEquipSkill>());
  abilities->Update(set);
  auto copy = abilities->GetModel(0);
  copy->SetLock(0, true);
  // The lock was set on a copy, so a freshly fetched set doesn't have it until the Update below.
  EXPECT_EQ(abilities->GetModel(0)->Abilities()[0]->IsLock, 0);
  abilities->Update(copy);
  EXPECT_EQ(abilities->GetModel(0)->Abilities()[0]->IsLock, 1);
}

TEST(HeroPoints, AResetPaysBackWhatWasPaidAndOnlyOnce) {
  Player player;
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  auto gone = New<UserVarkelUpgradeEntity>();
  // Bought levels in a line the tables don't have. It must neither add to the refund nor break it.
  gone->Id = 404, gone->Level = 5;
  upgrades->Set(gone);

  int64_t paid = 0;
  for (int32_t id : {1, 1, 1, 2}) {
    auto line = upgrades->GetModel(id);
    paid += line->Data()->Price();
    line->Upgrade(1);
    upgrades->Update(line);
  }
  EXPECT_EQ(upgrades->GetReturnVarkelPoint(), paid);

  for (auto& line : upgrades->GetAll()) {
    line->Reset();
    upgrades->Update(line);
  }
  EXPECT_EQ(upgrades->GetReturnVarkelPoint(), 0);
}

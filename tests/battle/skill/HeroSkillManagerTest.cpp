/*
 * Checks how a hero's passive skills are listed, merged and turned into handlers, and how a single
 * handler keeps its cool-down, its limit and its attached effects. Two of the tests empty the
 * hero's manager first, so that what the hero brings along doesn't disturb the counts. The handler
 * tests take theirs straight from HeroSkillApplyHandler::Generate and pass the list by. Rows are
 * mostly made up in memory; the growth test relies on the real skills of the hero and of an
 * equipped card.
 */
#include "battle/skill/HeroSkillManager.h"

#include <gtest/gtest.h>

#include "battle/Field.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/HeroSkillPower.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "master/define/SkillEnums.h"

namespace {

// The id follows from the type, so two skills made here for one type share it. The change runs
// last and can therefore override each default, MaxLevel 2 included.
Ref<DataHeroSkill> SkillOfType(const std::string& type, std::function<void(HeroSkillMaster&)> change = {}) {
  auto row = New<HeroSkillMaster>();
  row->HeroSkillId = "Test" + type;
  row->SkillType = type;
  row->SkillId = "AddForward";
  row->MaxLevel = 2;
  if (change) change(*row);
  return New<DataHeroSkill>(row, 1, 0);
}

/// The hero's manager, without any skill.
Ref<HeroSkillManager> EmptyManager(Field& field) {
  field.Hero()->HeroSkillManager()->Reset();
  return field.Hero()->HeroSkillManager();
}

TEST(PassiveSkills, EqualOnesMergeUpToTheirHighestLevelAndLeaveOneByOne) {
  Field field{{.waves = false}};
  auto manager = EmptyManager(field);
  auto skill = SkillOfType("Missile");
  auto state = [&] {
    // Level in the list, number of handlers, level among the missile skills. An empty list reads
    // as 0, so First is not asked of it.
    return std::tuple(manager->Skills().empty() ? 0 : manager->Skills().First()->Level(), manager->ApplyList().Count(),
                      manager->GetMissileSkills().empty() ? 0 : manager->GetMissileSkills().First()->Level());
  };
  // The third add meets MaxLevel 2 and changes nothing.
  for (auto expected : {std::tuple(1, 1, 1), {2, 2, 2}, {2, 2, 2}}) {
    manager->AddSkillByEquip(skill);
    EXPECT_EQ(state(), expected);
  }
  // The first removal lowers the level from 2 to 1 and leaves no handler; the third finds an empty
  // list and must pass without effect.
  for (auto expected : {std::tuple(1, 0, 1), {0, 0, 0}, {0, 0, 0}}) {
    manager->RemoveSkillByEquip(skill);
    EXPECT_EQ(state(), expected);
  }
}

TEST(PassiveSkills, WhatAHerosGrowthUnlocksServesAtOnce) {
  constexpr int32_t bladeStorm = 104;
  Field field{{.waves = false, .prepare = [](SceneParam& param) {
                 auto card = New<UserMainSkillEntity>();
                 card->Id = bladeStorm;
                 card->Level = card->ALevel = 1;
                 New<UserMainSkillUseCase>()->Set(card);
                 param.UserModel->SetMainSkill(E_MainSkillSlot::Attack, bladeStorm, 2);  // opens at the 15th level
               }}};
  auto count = [&](std::string_view skill) {
    auto handlers = field.Hero()->HeroSkillManager()->ApplyList();
    return handlers.Where([&](auto& handler) { return handler->Data()->SelfKey().starts_with(skill); }).Count();
  };
  auto swordsman = field->SceneParam()->CharacterModel;
  // Levels 9 and 14 lie just below the two thresholds, 10 and 15 on them; 16 shows that a further
  // level adds no second handler.
  for (auto [level, ownSkills, cards] : {std::tuple{9, 0, 0}, {10, 1, 0}, {14, 1, 0}, {15, 1, 1}, {16, 1, 1}}) {
    while (swordsman->GrowLevel() < level) swordsman->GrowLevelUp();
    // The model has already grown; this tells the running battle, and the counts are read with no
    // play in between.
    field->SendUpgradeCharacterGrowLevel(level);
    EXPECT_EQ(count("ComboStrike"), ownSkills) << level;
    EXPECT_EQ(count("MainBladeStorm"), cards) << level;
  }
}

TEST(PassiveSkills, TypesWithoutAHandlerAreListedAndWeighNothing) {
  Field field{{.waves = false}};
  auto manager = EmptyManager(field);
  for (auto type : {"RerollCountAdd", "DistanceUnderSpeedDown"}) {
    // Above zero, so that a rate of 0 can't come from an empty value.
    auto skill = SkillOfType(type, [](auto& row) { row.SkillValue = 1000; });
    manager->AddSkillByEquip(skill);
    EXPECT_EQ(New<HeroSkillPower>()->GetBattleRate(skill, field.Hero()->DataHero()), 0);
  }
  EXPECT_EQ(manager->Skills().Count(), 2);
  EXPECT_TRUE(manager->ApplyList().empty());
}

TEST(PassiveSkills, TheEstimateIsWeightedDamageASecond) {
  Player player;
  auto hero = DataCharacterHero::CreateHeroForIcon(11);
  // The share is value / 3000 times weight / 1000, where weight 0 counts as 1000: 6000 gives 2,
  // with weight 500 it gives 1, and the last row gives 200,000 * 1000 = 2e8. With an AtkSkill of
  // 11 or more that last result exceeds 32 bits.
  for (auto [value, weight, share] : {std::tuple{6000, 0, 2.0}, {6000, 500, 1.0}, {600'000'000, 1'000'000, 2e8}}) {
    auto skill = SkillOfType("Missile", [&](auto& row) {
      row.SkillValue = value;
      row.BattleRateWeight = weight;
    });
    double expected = double(hero->AtkSkill()) * share;
    EXPECT_NEAR(double(New<HeroSkillPower>()->GetBattleRate(skill, hero)), expected, 0.5 + expected * 1e-6);
  }
}

TEST(PassiveSkills, ATriggerIsReadyAgainOnTheBeatAndUntilItsLimit) {
  Field field{{.waves = false}};
  auto skill = SkillOfType("Missile", [](auto& row) { row.LimitActiveCount = 2; });
  auto handler = HeroSkillApplyHandler::Generate(field.Hero(), skill, nullptr);
  handler->Apply(field.Hero(), true);
  handler->SetCooltimeChecker(1000);
  EXPECT_TRUE(handler->IsCooltimeReady());

  // The reset at 0.7 s starts no new second: at 0.9 s the handler still waits, at 1.1 s it is
  // ready, because the beat stays at 1.0 s.
  field.Play(0.7);
  handler->ResetCooltime();
  field.Play(0.2);
  EXPECT_FALSE(handler->IsCooltimeReady());
  field.Play(0.2);
  EXPECT_TRUE(handler->IsCooltimeReady());

  // LimitActiveCount is 2, so the first use leaves one more and the second ends it.
  for (bool canGoOn : {true, false}) {
    handler->AddActiveCount();
    EXPECT_EQ(handler->CanActive(), canGoOn);
  }
}

TEST(PassiveSkills, AnAttachedEffectIsSharedAndGoesWithTheRelease) {
  Field field{{.waves = false}};
  auto root = field.Hero()->AttachEffectRoot();
  size_t before = root->Children().size();
  auto handler = HeroSkillApplyHandler::Generate(field.Hero(), SkillOfType("Missile"), nullptr);
  field.Run(handler->AttachEffectAsync("effect_pet_blue"));
  // Asking again for the same effect must find the one that hangs there, hence a single new child,
  // which one Release takes away.
  field.Run(handler->AttachEffectAsync("effect_pet_blue"));
  EXPECT_EQ(root->Children().size(), before + 1);
  handler->Release();
  EXPECT_EQ(root->Children().size(), before);
}

}  // namespace

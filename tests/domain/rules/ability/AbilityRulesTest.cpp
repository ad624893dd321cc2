/*
 * Checks which random abilities a hero is offered, that those share no name with a main skill, and
 * how account and status skills are summed. The fixture supplies a player with an open session and
 * helpers that add rows to the master tables. A test puts its rows in place first, then changes
 * the user or the hero and asks again. In the deck tests one rules object answers throughout, so
 * it has to follow the live state.
 */
#include <gmock/gmock.h>

#include "domain/HeroRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/shop/DataAccountSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/ability/AccountSkillManager.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/rules/ability/StatusSkillManager.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/ability/UnlockRandomAbilityMaster.h"
#include "master/define/SkillEnums.h"
#include "master/growth/AccountSkillMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/hero/StatusSkillMaster.h"
#include "master/stage/WorldMaster.h"

namespace {
struct AbilityRules : testing::Test, Player, HeroRows {
  AbilityRules() : Player({.session = true}) {}

  /// The tests' own ids are those below 100.
  static std::vector<int32_t> Own(const List<int32_t>& ids) {
    // Abilities of the regular rows can turn up in a deck too, so exact lists are compared after
    // this filter, which keeps order and repeats.
    return ids.Where([](int32_t id) { return id < 100; }).Items();
  }
};
}  // namespace

TEST_F(AbilityRules, TheDeckGrowsWithProgressPicksAndTheLab) {
  using testing::ElementsAre;
  for (int32_t id : {990'300, 990'301}) Status("Evasion", "Default", 1, "Status", id);
  // With a top level of 2, the first pick of 990300 fulfils HasSkill and the second
  // AbilityMaxLevel.
  EquipSkillMaster::Get(990'300)->MaxLevel = 2;
  // Ability 4 also names 500, which the hero never picks, so it stays out of the lists below.
  // Ability 7 has a condition type the rules don't know and is offered all the same, in the
  // Special deck.
  AddRows(&UnlockRandomAbilityMaster::id, R"([
    {"id": 990001, "ConditionType": "WorldClear", "ConditionValue": 2, "EquipSkill": 1},
    {"id": 990002, "ConditionType": "HasSkill", "ConditionValue": 990300, "EquipSkill": 2},
    {"id": 990003, "ConditionType": "AbilityMaxLevel", "ConditionValue": 990300, "EquipSkill": 3},
    {"id": 990004, "ConditionType": "HasSkill", "ConditionValue": 990300, "ConditionValue2": 500, "EquipSkill": 4},
    {"id": 990005, "ConditionType": "AscendCount", "ConditionValue": 1, "EquipSkill": 5},
    {"id": 990006, "ConditionType": "AscendBestWorld", "ConditionValue": 40, "ConditionValue2": 2, "EquipSkill": 6},
    {"id": 990007, "GroupId": 1, "ConditionType": "Misspelt", "ConditionValue": 1, "EquipSkill": 7}])");
  AddRows(&LabAbilityMaster::id,
          R"([{"id": 9001, "GroupId": 90, "Level": 1, "AppyType": "UnlockAbility", "EquipSkillId": 2}])");
  AddRows(&WorldMaster::Key, R"([{"Key": 990001, "World": 2, "WorldType": "Normal", "Index": 1}])");
  DataWorld::ClearStageCount();
  auto user = User();
  auto hero = Player::Hero()->DataCharacter();
  DeckRandomAbililtyUseCase rules(user, Player::Hero());
  auto deck = [&] { return Own(rules.GetDeck(E_RandomAbilityTableType::Default)); };

  user->Saved().BestRecordWorld = 2;
  user->Saved().BestRecordStageIndex = 5;
  EXPECT_THAT(deck(), ElementsAre()) << "the second world is only begun";
  user->Saved().BestRecordStageIndex = DataWorld::GetStageCount(2);
  user->Saved().BestRecordStageClear = 1;
  hero->AddSelectRandomAbility(DataCharacterAbility::Create(990'300));
  EXPECT_THAT(deck(), ElementsAre(1, 2));
  hero->AddSelectRandomAbility(DataCharacterAbility::Create(990'300));
  user->LevelupLabAbility(90);
  // The lab's ability comes after those of the condition rows and repeats are kept, so 2 stands
  // here twice.
  EXPECT_THAT(deck(), ElementsAre(1, 2, 3, 2));
  EXPECT_THAT(Own(rules.GetDeck(E_RandomAbilityTableType::Special)), ElementsAre(7));

  // The argument is the mark reached before. The first ascension brings 5 alone; at the second,
  // going from 39 to 40 crosses the mark of 6, while starting from 40 crosses nothing.
  user->Saved().LastAscend = 40;
  user->Saved().AscendCount = 1;
  EXPECT_THAT(Own(rules.GetUnlockAbilitiesByAscend(0)), ElementsAre(5));
  user->Saved().AscendCount = 2;
  EXPECT_THAT(Own(rules.GetUnlockAbilitiesByAscend(39)), ElementsAre(6));
  EXPECT_THAT(Own(rules.GetUnlockAbilitiesByAscend(40)), ElementsAre());
  EXPECT_THAT(deck(), ElementsAre(1, 2, 3, 5, 6, 2));
}

TEST_F(AbilityRules, NoneIsNamedLikeASkill) {
  auto nameOf = [](int32_t id) { return DataCharacterAbility::Create(id)->Name(); };
  std::map<std::string, int32_t> skills;
  for (auto& skill : MainSkillMaster::GetList()) skills.emplace(nameOf(skill->EquipSkill), skill->pId);
  // With too few distinct names the loop below would pass while checking next to nothing.
  ASSERT_GT(skills.size(), 50u);
  for (auto& ability : EquipSkillMaster::GetList()) {
    if (ability->RandomAbilityType != 0) EXPECT_FALSE(skills.contains(nameOf(ability->id))) << nameOf(ability->id);
  }
}

TEST_F(AbilityRules, WhatGearGivesWholeIsNotOffered) {
  constexpr int32_t venom = 21900, snakePouch = 1525;
  // The row gives no ConditionValue, so venom is open from the start and the gear alone decides
  // whether it is offered.
  AddRows(&UnlockRandomAbilityMaster::id,
          Format(R"([{{"id": 990001, "ConditionType": "StageClear", "EquipSkill": {0}}}])", venom));
  DeckRandomAbililtyUseCase rules(User(), Player::Hero());
  auto isOffered = [&] { return rules.GetDeck(E_RandomAbilityTableType::Default).Contains(venom); };
  auto hero = Player::Hero()->DataCharacter();
  auto gifted = DataEquip::Create(11101, 1);
  // The pouch has another id than venom, so the deck must look at what the pouch gives rather than
  // compare ids.
  gifted->SetUserSkill({DataCharacterAbility::Create(snakePouch)->ToUserEquipSkill()}, {}, {}, {}, {});

  EXPECT_TRUE(isOffered());
  hero->ChangeEquip(gifted, hero->DataEquipWeapon());
  EXPECT_FALSE(isOffered());
  hero->ChangeEquip(DataEquip::Create(11101, 1), gifted);
  EXPECT_TRUE(isOffered());
}

TEST_F(AbilityRules, SubscriptionsAddUpOnce) {
  AddRows(&AccountSkillMaster::id, Format(R"([{{"id": 9001, "SkillType": "Energy", "SkillValue": 20}},
    {{"id": 9002, "SkillType": "EquipSkill", "SkillValue": {0}}}, {{"id": 9003, "SkillType": "EquipSkill"}}])",
                                          Status("DashCount", "Default", 3)));
  List<Ref<DataAccountSkill>> skills{nullptr};
  for (int32_t id : {9001, 9001, 9002, 9003}) skills.Add(New<DataAccountSkill>(id));

  AccountSkillManager account;
  account.Initialize(skills);
  // The second call has to start from zero: two subscriptions of 20 make 40, where adding to the
  // former sums would make 80. The null entry is passed over, and 9003, having no SkillValue,
  // yields no ability.
  account.Initialize(skills);
  EXPECT_EQ(std::pair(account.Energy(), account.Abilities().Count()), std::pair(40, 1));
}

TEST_F(AbilityRules, ARemovedStatusSkillLeavesTheOthersAsTheyWere) {
  auto skill = [&](const char* kind, int32_t value) {
    return New<DataStatusSkill>(StatusSkillMaster::Get(Status(kind, "Percent", value)), 1, 0, 1);
  };
  auto hp = skill("MaxHp", 100), splash = skill("Splash", 30);
  StatusSkillManager manager(nullptr, {.Hp = 5000});
  // Equal Hp skills add up, each bringing 500, a tenth of the base 5000. Splash takes the highest
  // value instead, 30 over 20, so the weaker skill must be kept to step in once the stronger is
  // removed.
  for (const auto& applied : {hp, splash, hp, skill("Splash", 20)}) manager.ApplySkill(applied);
  EXPECT_EQ(std::tuple(manager.Totals().Hp, manager.Totals().Splash), std::tuple(1000, 30));
  manager.RemoveSkill(hp);
  manager.RemoveSkill(splash);
  EXPECT_EQ(std::tuple(manager.Totals().Hp, manager.Totals().Splash), std::tuple(500, 20));
}

/*
 * Checks that what an ability says agrees with what it is worth, and that lab steps open what they
 * name. Some tests go through rows that they did not add and compare texts with values, or one
 * source of a value with another. Others add small rows whose results can be worked out by hand.
 * The fixture joins a player with row helpers and sets the few texts and switches that the
 * expected strings rely on; Shown then rewrites a skill row before it creates the ability from it.
 */
#include <gmock/gmock.h>

#include "domain/HeroRows.h"
#include "domain/data/ability/DataLabAbility.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_LabApplyType.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/StatusSkillMaster.h"
#include "master/shop/PayMaster.h"
#include "master/text/LocalizeMaster.h"

namespace {
struct AbilityData : testing::Test, Player, HeroRows {
  AbilityData() {
    // The stars make it visible in an expected string which numbers went through this format and
    // which were put in bare.
    SetText("MainSkillValueFormat", "*{0}*");
    SetText("Shown_Desc", "head");
    SetConfig("RuneHeroSkillSystem", 1);
  }

  /// Shows a tenth of its value.
  static Ref<DataCharacterAbility> Shown(int32_t id, int32_t roll, const std::string& desc, const std::string& format) {
    // The row is edited in place and has to be complete before Create is called with its id. A
    // later call for the same id overwrites these columns, and each call replaces the text under
    // ShownPoint, also for abilities made earlier.
    auto row = EquipSkillMaster::Get(id);
    row->Name = "Shown";
    row->Desc = desc;
    row->DescPointKey = "ShownPoint";
    row->DescPointMultiply = 0.1f;
    SetText("ShownPoint", format);
    return DataCharacterAbility::Create(id, roll);
  }
};
}  // namespace

/// The text takes its number from the skill, the fight from the bonus that the skill names.
TEST_F(AbilityData, BonusesAgainstMonstersAreAsLargeAsTheirTextSays) {
  // An empty result would let the loop pass without comparing anything, hence the check before it.
  auto skills = HeroSkillMaster::By<&HeroSkillMaster::SkillType>("MonsterDamageBonus");
  EXPECT_FALSE(skills.empty());
  for (auto& skill : skills) {
    auto bonus = MonsterDamageBonusMaster::Get(skill->SkillId);
    for (int32_t roll : {0, 1, 500, 1000})
      EXPECT_EQ(skill->GetSkillValue(roll), bonus->GetSkillValue(roll)) << skill->HeroSkillId << ", rolled " << roll;
  }
}

// The cap is read from the config and looked up as digits in all four languages, so whoever
// changes a cap has to change the texts with it.
TEST_F(AbilityData, PromisesForEachLevelNameTheLastThatCounts) {
  using enum E_GlobalConfig;
  for (auto [key, limit] : {std::pair("AbHonestWork_Desc", StatusCharacterLevelMax),
                            {"AbChainMail_Desc", StatusCharacterLevelMax},
                            {"AbAttackByLevel", StatusCharacterLevelMax},
                            {"AbHpByRuby", StatusRubyLevelMax},
                            {"AbCritdmgByRubies", StatusRubyLevelAvgMax},
                            {"AbSkillByPiece", StatusEquipLevelMax},
                            {"AbRegenByGear", StatusEquipLevelAvgMax}}) {
    const auto text = LocalizeMaster::Get(key);
    for (auto& inLanguage : {text->NameEng, text->NameKr, text->NameJpn, text->NameChn})
      EXPECT_THAT(inLanguage, testing::HasSubstr(std::to_string(GlobalConfigMaster::GetInt(limit))));
  }
}

TEST_F(AbilityData, EachTypeShowsItsValue) {
  // With two levels added, S is worth 120 + 2 * 10 = 140 and shows a tenth, 14. A roll of 500
  // starts halfway between 100 and 200, so 150 + 20 = 170 shows 17. Roll 0 uses SkillValue, not
  // StartMin.
  AddRows(&StatusSkillMaster::id, R"([{"id": 9001, "SkillId": "S", "StartMin": 100, "StartMax": 200, "SkillValue": 120,
    "AddSkillByLevel": 10}])");
  AddRows(&MonsterDamageBonusMaster::SkillId, R"([{"SkillId": "M", "SkillValue": 50, "AddSkillByLevel": 5}])");
  AddRows(&TimeEffectMaster::SkillId,
          R"([{"SkillId": "E", "SkillValue": 200, "AddSkillValueByLevel": 10, "Time": 3}])");
  struct Case {
    int32_t id, roll;
    // Linked to a rune, the starting value is multiplied by the level instead of growing by steps:
    // 120 * 3 = 360 shows 36, and the rolled 150 * 3 = 450 shows 45. Thorns does both: (100 + 2 *
    // 50) * 3 = 600 shows 60.
    const char *plain, *ofRune, *format = "{0}";
  };
  // At level 1, raised by 2.
  for (auto [id, roll, plain, ofRune, format] :
       {Case{Ability("Status", "S"), 0, "14", "36"},
        {Ability("Status", "S"), 500, "17", "45"},
        {Ability("Status", "S"), 500, "", "", ""},
        {Ability("Status", "none"), 123, "12.3", "12.3"},
        {Ability("StatusByLevel", "S"), 0, "12", "12"},
        {Ability("MonsterDamageBonus", "M"), 0, "6", "15"},
        {Ability("Missile", ""), 50, "15", "15"},
        {Ability("HeroSkill", "none"), 0, "Error", "Error"},
        {HeroSkill("Thorns", 100, R"("AddSkillByLevel": 50)"), 0, "20", "60"},
        {HeroSkill("EnemyHitTimeEffect", 0, R"("SkillId": "E")"), 0, "22 3", "60 3", "{0} {1}"},
        {HeroSkill("ActiveSkillTimeEffectProb", 70, R"("SkillId": "E", "Param1": 1)"), 0, "21", "21"}}) {
    auto ability = Shown(id, roll, "", format);
    ability->SetAddLevelByHeroSkill(2);
    EXPECT_EQ(ability->DescPoint(), plain) << id;
    auto rune = Piece(Rune);
    ability->SetLinkEquip(rune, false, 0);
    EXPECT_EQ(ability->DescPoint(), ofRune) << id;
  }
}

// The number between the angle brackets is a factor on the shown value. At level 1 that value is
// 100 / 10 = 10, so 1.5 gives 15%; at level 2 it is 20 and gives 30%. The plain value follows at
// the end, starred only for the main skill.
TEST_F(AbilityData, NumbersInTheDescriptionFollowTheLevel) {
  auto ability = Shown(HeroSkill("Thorns", 100, R"("AddSkillByLevel": 100)"), 0, "hit <<1.5>> twice", "{0}%");
  EXPECT_EQ(ability->DescResult(), "hit *15%* twice 10%");
  ability->UpdateLevel(2);
  EXPECT_EQ(ability->DescResultForMainSkill(), "hit *30%* twice *20%*");
  // Clearing drops just the number at the end; the one inside the sentence is still worked out.
  ability->ClearDescPointForDisplay();
  EXPECT_EQ(ability->DescResult(), "hit *30%* twice");

  // The two texts for random abilities leave {0} unfilled and strip the brackets, one keeping the
  // 2 and the other dropping it. The main skill text does the reverse: it fills {0} with 50 / 10 =
  // 5% and leaves the brackets.
  auto status = Shown(Status("Evasion", "Default", 50), 0, "a <<2>> b {0}", "{0}%");
  EXPECT_EQ(status->DescDetailForRandomAbility(), "head\na 2 b {0}");
  EXPECT_EQ(status->DescDetailForRandomAbilityResultOnly(), "head\na  b {0}");
  EXPECT_EQ(status->DescDetailForMainSkill(), "head\na <<2>> b *5%*");
}

// A save can name a skill that has no row. Such an ability must give empty strings, and a hero
// must take it, or a null in the same list, without a change to its 1000 hit points.
TEST_F(AbilityData, OneWhoseRowIsGoneIsEmptyAndHarmless) {
  auto saved = New<UserEquipSkill>();
  saved->SkillId = 987'654;
  auto ability = New<DataCharacterAbility>(saved);
  EXPECT_EQ(ability->DescResult() + ability->Name() + ability->Icon(), "");
  auto hero = HeroRows::Hero();
  hero->UpdateVarkelAbilities({ability, nullptr});
  EXPECT_EQ(hero->Hp(), 1000);
}

TEST_F(AbilityData, TheLabGivesAllUpToItsLevelAndAsksForLevelAndPrice) {
  int32_t ability = Status("Evasion", "Default", 1);
  AddRows(&PayMaster::id, R"([{"id": 990001, "Index1": 1, "Count1": 100}])");
  // The levels are listed as 3, 1, 2, so the answers below cannot come from the order of the rows.
  // Braces are doubled because Format fills in {0}.
  AddRows(&LabAbilityMaster::id, Format(R"([
    {{"id": 9003, "GroupId": 90, "Level": 3, "AppyType": "UnlockAbility", "EquipSkillId": 300}},
    {{"id": 9001, "GroupId": 90, "Level": 1, "AppyType": "Character", "EquipSkillId": {0}, "NeedLevel": 10, "PayId": 990001}},
    {{"id": 9002, "GroupId": 90, "Level": 2, "AppyType": "UnlockSpecialAbility", "EquipSkillId": 200}}])",
                                        ability));
  DataLabAbilityGroup group(90);
  // Each getter gathers one kind of step up to and including the given level. At level 2 the
  // special ability 200 is open, while the UnlockAbility step of level 3 is not.
  EXPECT_TRUE(group.GetAbilities(0).empty());
  EXPECT_EQ(group.GetAbilities(3).Count(), 1);
  EXPECT_THAT(group.GetUnlockSpecialAbilities(2).Items(), testing::ElementsAre(200));
  EXPECT_TRUE(group.GetUnlockRandomAbilities(2).empty());
  EXPECT_EQ(group.GetNextLabAbility(1)->Master()->id, 9002);
  EXPECT_FALSE(group.GetNextLabAbility(3));

  auto user = User();
  // The first step needs level 10 and 100 coins. The first two cases each miss one of these by
  // one, so neither condition can hide the other.
  for (auto [level, coins, canUpgrade] : {std::tuple{9, 100, false}, {10, 99, false}, {10, 100, true}}) {
    user->Saved().Level = level;
    user->Saved().Coin = coins;
    EXPECT_EQ(group.CanUpgrade(user), canUpgrade);
  }
}

/// Each card that is dealt has a roll, as gear has. Players choose by the words, which know none.
TEST_F(AbilityData, APickIsWorthTheSameWhateverItsRoll) {
  const int32_t allPicks = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilityAllTableId);
  for (auto& card : EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(allPicks)) {
    auto worst = DataCharacterAbility::Create(card->TargetId, 1),
         best = DataCharacterAbility::Create(card->TargetId, 1000);
    // Rolls 1 and 1000 are the two ends, so equal texts here mean that the roll does not show.
    EXPECT_EQ(worst->DescResult(), best->DescResult());
    auto skill = HeroSkillMaster::Get(worst->SkillId());
    if (!skill || skill->SkillType != "MonsterDamageBonus") continue;
    // Equal words do not prove equal strength in a fight, so the bonus is built on its own as well
    // and must give the bare SkillValue at both ends.
    for (int32_t roll : {1, 1000})
      EXPECT_EQ(DataMonsterDamageBonus(skill->SkillId, roll).SkillValue(), skill->SkillValue);
  }
}

TEST_F(AbilityData, ResearchIsCalledLikeTheAbilityThatItOpens) {
  int32_t count = 0;
  for (auto& step : DataLabAbilityGroup(1).List()) {
    // Character steps are skipped; the steps left are compared with the ability in their
    // EquipSkillId. The count makes sure that at least one was.
    if (step->ApplyType() == E_LabApplyType::Character) continue;
    EXPECT_EQ(step->Name(), DataCharacterAbility::Create(step->Master()->EquipSkillId)->Name());
    ++count;
  }
  EXPECT_GT(count, 0);
}

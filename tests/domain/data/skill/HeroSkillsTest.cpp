/*
 * Checks how hero skills and skill cards work out their level, value, cost, key and text. The
 * fixture adds small rows for one fire property and sets the limits for reductions; each test then
 * links a skill to an ability, a hero or an owner on the field and reads the result. Bonuses and
 * rates are in thousandths, so 30 on a value of 1000 makes 1030. The last two tests use the real
 * tables instead and look for texts that repeat and cards that don't grow.
 */
#include <gmock/gmock.h>

#include "domain/HeroRows.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/ISkillOwner.h"
#include "engine/core/Format.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_AbilitySkillType.h"
#include "master/define/SkillEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/text/L_HeroActiveSkillMaster.h"

namespace {
/// A hero on the field whose bonuses are all for fire.
struct FireOwner : Object, ISkillOwner {
  // The numbers are set by each case. Up, Same and Cooltime count for the property named "Fire"
  // alone, while OfFamily is given for any id and serves as both a power and a cooltime bonus.
  Ref<DataCharacterHero> Data;
  E_Team Team = E_Team::Player;
  int32_t Up = 0, Same = 0, Cooltime = 0, OfFamily = 0;

  static int32_t IfFire(SkillPropertyId property, int32_t value) { return property.Name() == "Fire" ? value : 0; }
  Ref<DataCharacterHero> DataHero() const override { return Data; }
  E_Team MyTeam() const override { return Team; }
  int32_t GetSkillPropertyUp(SkillPropertyId property) const override { return IfFire(property, Up); }
  int32_t GetSamePropertyUp(SkillPropertyId property) const override { return IfFire(property, Same); }
  int32_t GetSkillPropertyCooltimeReduce(SkillPropertyId property) const override { return IfFire(property, Cooltime); }
  int32_t GetRandomSkillPowerUp(int32_t) const override { return OfFamily; }
  int32_t GetRandomSkillCooltimeReduce(int32_t) const override { return OfFamily; }
};

struct SkillData : testing::Test, Player, HeroRows {
  using HeroRows::Hero;

  // The group 901 is what the skills below name as their property. The two limits allow at most
  // half of the cooltime and of the mana to be taken off.
  SkillData() {
    AddRows(&SkillPropertyMaster::id, R"([{"id": 9001, "GroupId": 901, "SkillType": "Fire"}])");
    SetConfig("LimitReduceCooltimeRate", 0.5f);
    SetConfig("LimitReduceManaRate", 0.5f);
  }
  Ref<HeroSkillMaster> Passive(const std::string& fields) {
    return HeroSkillMaster::Get(std::to_string(HeroSkill("Thorns", 1000, fields)));
  }
};
}  // namespace

TEST_F(SkillData, APassiveSkillTakesTheBonusesOfTheHeroOnTheField) {
  int32_t fire = HeroSkill("Thorns", 1000, R"("Property": 901, "BalanceRate": 1200)");
  auto skill = New<DataHeroSkill>(HeroSkillMaster::Get(std::to_string(fire)), 1, 0);
  auto hero = Hero({Piece(Sword, {Status("PropertyUpFire", "Default", 30)})});
  skill->SetLinkAbility(DataCharacterAbility::Create(fire));
  skill->SetLink(hero);
  EXPECT_EQ(skill->SkillValue(), 1030);

  struct Case {
    E_Team team;
    int32_t up, same, ofFamily, fireCards, value;
  };
  // On the player's side the bonuses add up: 100 + 5 gives 1105, where a single fire card earns
  // nothing from Same, and 100 + 150 gives 1250 with three cards. The other teams also multiply by
  // BalanceRate, 1200 thousandths: 1000 * 1.1 * 1.2 = 1320.
  for (auto [team, up, same, ofFamily, fireCards, value] : {Case{E_Team::Player, 0, 0, 0, 0, 1000},
                                                            {E_Team::Player, 100, 50, 5, 1, 1105},
                                                            {E_Team::Player, 100, 50, 0, 3, 1250},
                                                            {E_Team::Enemy, 0, 0, 0, 0, 1200},
                                                            {E_Team::Neutral, 100, 0, 0, 0, 1320}}) {
    auto cards = Abilities(List<int32_t>(std::vector(size_t(fireCards), fire)));
    for (const auto& card : cards) card->SetMainSkillId(901);
    hero->UpdateMainAbility(cards, {}, {}, {});
    auto owner = New<FireOwner>();
    owner->Data = hero;
    owner->Team = team;
    owner->Up = up;
    owner->Same = same;
    owner->OfFamily = ofFamily;
    // Chosen just below the limit of 500, so that the 5 from OfFamily would make 502 and has to be
    // cut to 500.
    owner->Cooltime = 497;
    skill->SetLink(owner);
    EXPECT_EQ(skill->SkillValue(), value);
    EXPECT_EQ(skill->CooltimeReduceBySkillProperty(), ofFamily ? 500 : 497);
  }
  // The owner lived only inside the loop, and the skill must not have kept it alive. It falls back
  // to the hero linked before, whose sword gives 30.
  EXPECT_EQ(skill->SkillValue(), 1030) << "the hero on the field is gone";

  auto plain = New<DataHeroSkill>(Passive(R"("Property": 0)"), 1, 0);
  plain->SetLink(hero);
  // Setting the same property twice must not double the bonus to 1060. It belongs to this one
  // skill: a copy starts without it, and clearing brings back the plain 1000.
  plain->SetCustomProperty("Fire");
  plain->SetCustomProperty("Fire");
  EXPECT_EQ(plain->SkillValue(), 1030);
  EXPECT_TRUE(plain->Copy()->SkillPropertyMasters().empty());
  plain->ClearCustomProperty();
  EXPECT_EQ(plain->SkillValue(), 1000);
}

TEST_F(SkillData, MergingRaisesTheLevelAndLeavesTheValue) {
  auto skill = New<DataHeroSkill>(Passive(R"("AddSkillByLevel": 20, "MaxLevel": 8)"), 5, 0);
  auto other = skill->Copy();
  skill->Merge(other);
  // Levels 5 and 5 would make 10 but stop at MaxLevel 8. The value remains that of level 5, 1000 +
  // 4 * 20 = 1080, instead of rising to 1140.
  EXPECT_EQ(std::tuple(skill->Level(), skill->SkillValue(), skill->MergeCount()), std::tuple(8, 1080, 1));
  EXPECT_EQ(skill->Copy()->MergeCount(), 0);
  // Takes the other's 5 levels from the capped 8, which leaves 3; so undoing a merge that hit the
  // cap doesn't lead back to level 5.
  skill->DeMerge(other);
  EXPECT_EQ(std::pair(skill->Level(), skill->MergeCount()), std::pair(3, 0));
}

TEST_F(SkillData, TheSourceDecidesKeyAndLevel) {
  auto row = Passive(R"("MaxLevel": 1)");
  auto over = New<DataHeroSkill>(row, Piece(Sword), true, 0, 2);
  // The same skill object answers differently after the setting changes, so the key is put
  // together on each call and not stored when the skill is made.
  for (auto [isApart, key] : {std::pair{0.f, "DataHeroSkill900001:9001"}, {1, "DataHeroSkill900001:9001Over2"}}) {
    SetConfig("OverSkillBugfix", isApart);
    EXPECT_EQ(over->GetKey(), key);
  }
  // The 2 given at construction goes into the hundreds of millions, and 9001 is moved up by three
  // digits, so the parts can be told apart in one number.
  EXPECT_EQ(over->GetKeyInt(), 200'000'000 + 900'001 + 9'001'000);

  auto picked = New<DataHeroSkill>(row, 1, 0);
  picked->SetLinkAbility(DataCharacterAbility::Create(row->id));
  EXPECT_EQ(picked->GetKey(), row->HeroSkillId);
  // A linked ability makes the row's HeroSkillId the key, but once that ability is marked as
  // random the key takes another form.
  picked->LinkedAbility()->SetRandomAbility(true);
  EXPECT_EQ(picked->GetKey(), "DataHeroSkill900000");

  // The level of the rune, 7, reaches the skill only with the setting on, and then passes the
  // row's MaxLevel of 1. The value goes with it, 7 * 1000. The skill is built anew for each
  // setting.
  for (auto [grows, level] : {std::pair{0.f, 1}, {1, 7}}) {
    SetConfig("RuneHeroSkillSystem", grows);
    DataHeroSkill ofRune(row, Piece(Rune, {}, 7), false, 0, 0);
    EXPECT_EQ(std::pair(ofRune.Level(), ofRune.SkillValue()), std::pair(level, level * 1000));
  }
}

TEST_F(SkillData, AnActiveSkillIsCheaperUpToTheLimitsAndCanBeExchanged) {
  AddRows(&HeroActiveSkillMaster::id, R"([{"id": 9001, "SkillValue": 700, "AddSkillByLevel": 150, "Mana": 100,
    "Cooltime": 10, "MotionIndex": 3, "MissileScript": "Own", "BattleRateWeight": 500}])");
  auto hero = Hero({Piece(Sword, {Status("PropertyUpFire", "Default", 100), Status("PropertyManaFire", "Default", 800),
                                  Status("PropertyCooltimeFire", "Default", 200)})});
  auto skill = New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(9001), 3);
  skill->SetSkillProperty(901);
  // Level 3 adds two steps: 700 + 2 * 150 = 1000. Without a hero nothing is taken off the mana,
  // and the battle rate is 0.
  EXPECT_EQ(std::tuple(skill->SkillValue(), skill->Mana(), skill->GetBattleRate()), std::tuple(1000, 100, 0));
  skill->SetLinkHero(hero);
  // The hero's 800 off the mana is cut to the limit of 500, so 50 remain of 100; the 200 off the
  // cooltime fits and leaves 8 of 10. The rate agrees with 1100 * 0.5 / 8 = 68.75, rounded up.
  EXPECT_EQ(std::tuple(skill->SkillValue(), skill->Mana(), skill->GetBattleRate()), std::tuple(1100, 50, 69));
  EXPECT_FLOAT_EQ(skill->Cooltime(), 8);

  // The 1500 multiplies the value that already has the hero's bonus, 1100 * 1.5 = 1650. The motion
  // changes to 0, while the script of the row stays.
  skill->ChangeMissileScript("", 1500, E_HeroAttackType::Normal, true);
  EXPECT_EQ(std::tuple(skill->SkillValue(), skill->MissileScriptId(), skill->MotionIndex()),
            std::tuple(1650, "Own", 0));
  skill->RestoreMissileScript();
  EXPECT_EQ(std::pair(skill->SkillValue(), skill->MotionIndex()), std::pair(1100, 3));
  EXPECT_EQ(skill->HeroAttackType(), E_HeroAttackType::Skill);
  // Restoring undoes an exchange, not a type that was set directly, so Normal survives the second
  // call.
  skill->SetHeroAttackType(E_HeroAttackType::Normal);
  skill->RestoreMissileScript();
  EXPECT_EQ(skill->HeroAttackType(), E_HeroAttackType::Normal);
}

TEST_F(SkillData, TheDescriptionOfAnActiveSkillTellsItsValueAndItsEffects) {
  SetText("MainSkillPercentFormat", "{0}%");
  SetText("MainSkillTimeFormat", "{0}s");
  AddRows(&TimeEffectMaster::SkillId, R"([{"SkillId": "A", "SkillValue": 250, "Time": 2, "AddTimeByLevel": 1},
    {"SkillId": "B", "SkillValue": 40, "AddSkillValueByLevel": 10, "Time": 4}])");
  struct Case {
    const char *fields, *text, *desc;
    size_t errors = 0;
  };
  // Values are shown as tenths, so 2000 reads 200%, and <<1.5>> is that value times 1.5. At level
  // 2 effect A lasts 2 + 1 = 3s and B is worth 40 + 10, or 5%. Without a value of its own, the
  // skill shows that of effect A in place 0, and the later places move down by one.
  for (auto [fields, text, desc, errors] :
       {Case{R"("SkillValue": 2000)", "{0} {1} {2} <<1.5>>", "200% 30 7.5 300%"},
        {R"("SkillValue": 10, "TimeEffect": "A", "ParamString": "B")", "{0} {3} {4} {5} {6}", "1% 25.0 3s 5% 4.0"},
        {R"("TimeEffect": "A", "ParamString": "B")", "{0} {1} {3} {4} {5}", "25.0 30 3s 5% 4.0"},
        {R"("SkillValue": 2000)", "<<1.5>> <<x>>", "<<1.5>> <<x>>", 1},
        {R"("SkillValue": 10, "ParamString": "B")", "{3}", "", 1}}) {
    AddRows(&HeroActiveSkillMaster::id, Format(R"([{{"id": 9001, "Mana": 30, "Cooltime": 7.5, {0}}}])", fields));
    AddRows(&L_HeroActiveSkillMaster::id, Format(R"([{{"id": 9001, "DescEng": "{0}"}}])", text));
    EXPECT_EQ(DataHeroActiveSkill(HeroActiveSkillMaster::Get(9001), 2).Desc(), desc);
    // Taking the errors must also empty the list, since the last two cases each expect exactly
    // one.
    EXPECT_EQ(TakeErrors().size(), errors) << text;
  }
}

TEST_F(SkillData, ACardFollowsItsAwakening) {
  int32_t first = Status("Evasion", "Default", 1), second = Status("Evasion", "Default", 2);
  // The awakened row comes first in the table, so the card can't rely on the order of rows. Its
  // HaveSkill2 is left out to show that a gap is skipped.
  AddRows(&MainSkillMaster::pId, Format(R"([
    {{"pId": 9002, "Key": 901, "Index": 3, "SkillSlot": "Attack", "EquipSkill": {1}, "HaveSkill1": {1}, "HaveSkill3": {0}}},
    {{"pId": 9001, "Key": 901, "Index": 0, "SkillSlot": "Attack", "EquipSkill": {0}}}])",
                                        first, second));
  DataMainSkill card(901, 5, 2);
  // There is no row for awakening 2, so the card uses the one for 0 until it reaches 3.
  EXPECT_EQ(card.Ability()->EquipSkillId(), first);
  card.UpdateLevel(5, 3);
  EXPECT_EQ(card.Ability()->EquipSkillId(), second);
  ASSERT_EQ(card.HaveSkills().Count(), 2);
  EXPECT_EQ(card.HaveSkills().Last()->EquipSkillId(), first);

  card.SetAddLevelByHeroSkill(2);
  // The added levels appear in what is displayed, 5 + 2 = 7, while the ability that the card works
  // with stays at 5.
  EXPECT_EQ(std::pair(card.Ability()->Level(), card.DisplayAbility()->Level()), std::pair(5, 7));

  SetText("AttackAwakeInfo", "any");
  SetText("AttackAwakeInfo_1", "slot");
  SetText("AttackAwakeInfo_2", "slot");
  SetText("AwakeInfo_901_2", "own");
  SetConfig("SkillAwakeningMaxLevel", 3);
  // One text for each awakening up to the maximum of 3. The card's own text goes before that of
  // its slot, as for 2, and the slot's general text fills in where no numbered one exists, as for
  // 3.
  EXPECT_THAT(card.GetAwakenInfos().Items(), testing::ElementsAre("slot", "own", "any"));

  DataMainSkill unknown(902, 5, 1);
  EXPECT_EQ(std::tuple(unknown.Name(), unknown.Id(), unknown.Level()), std::tuple("Unknown_902", 0, 0));
}

TEST(SkillTexts, NoTwoOfDifferentNamesReadTheSame) {
  Player player;
  std::map<std::string, std::string> names;  // by description
  for (auto& row : HeroActiveSkillMaster::GetList()) {
    DataHeroActiveSkill skill(row, 1);
    // When the description is already known, emplace changes nothing and returns the earlier
    // entry, so its name is compared with this one. Rows that share both name and description are
    // fine.
    EXPECT_EQ(names.emplace(skill.Desc(), skill.Name()).first->second, skill.Name()) << skill.Desc();
  }
}

TEST(SkillCards, EachGrowsWithItsLevelInTextAndFight) {
  Player player;
  // Gives the passive skill behind a card without any piece or hero, so a difference between two
  // results can come only from the card's ability.
  auto valueOf = [](const DataMainSkill& card) {
    DataHeroSkill skill(HeroSkillMaster::Get(card.Ability()->SkillId()), nullptr, false, 0, 0);
    skill.SetLinkAbility(card.Ability());
    return skill.SkillValue();
  };
  for (auto& row : MainSkillMaster::By<&MainSkillMaster::Index>(0)) {
    DataMainSkill first(row->Key, 1, 1), grown(row->Key, 11, 1);
    EXPECT_NE(first.Desc(), grown.Desc()) << row->Name;
    // Other kinds of card are compared by text alone, as valueOf reads the passive skill table.
    bool isPassive = first.Ability()->SkillType() == E_AbilitySkillType::HeroSkill && !first.Ability()->IsActiveSKill();
    if (isPassive) EXPECT_GT(valueOf(grown), valueOf(first)) << row->Name;
  }
}

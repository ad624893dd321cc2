/*
 * Checks how a hero's numbers come from level, worn pieces, abilities, upgrades, runes and skill
 * cards. Each test adds small rows of its own, builds a hero, changes it through Update, Change or
 * Add calls and compares its stats with sums worked out by hand. The hero keeps its sums between
 * calls, so a row or setting edited later counts once UpdateAbilitySkill or another update has
 * run. A Percent value of 100 usually means a tenth.
 */
#include <gmock/gmock.h>

#include "domain/HeroRows.h"
#include "domain/data/character/DataDamageReduce.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "engine/core/Format.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/attack/DamageReduceMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/define/SkillEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/MainSkillMaster.h"

namespace {
// Player has a Hero of its own, so the using declaration makes the short name mean the one from
// HeroRows. The bases are constructed in the order written, Player before HeroRows, anew for each
// test.
struct HeroData : testing::Test, Player, HeroRows {
  using HeroRows::Hero;
};

Ref<DataAscendUpgrade> AscendUpgradeOf(const char* type, int32_t value) {
  auto row = New<AscendUpgradeMaster>();
  row->Type = type;
  row->Param1 = value;
  return New<DataAscendUpgrade>(row, 1);
}
}  // namespace

// With Pow at 1 the HP runs on a straight line: level 50 gives 100 + 900 * 49 / 98 = 550, and
// level 197 goes on past the maximum to 1900. A grow level adds GrowHp * (level / 60) ^ 1.3, which
// is 4 at level 30. Mode 0 stops that factor at 1; mode 1 lets it reach about 1.92 at level 99, so
// two grow levels add 38.
TEST_F(HeroData, LevelAndGrowLevelFollowTheirCurves) {
  AddRows(&HeroMaster::id, R"([{"id": 9002, "Pow": 1, "HpMin": 100, "HpMax": 1000, "GrowHp": 10}])");
  SetConfig("CharacterMaxLevelForDesign", 99);
  SetConfig("GrowMaxLevelForDesign", 60);
  SetConfig("GrowLevelPow", 1.3f);
  struct Case {
    int32_t level, growLevel, growMode, hp;
  };
  for (auto [level, growLevel, growMode, hp] : {Case{1, 0, 0, 100},
                                                {50, 0, 0, 550},
                                                {99, 0, 0, 1000},
                                                {197, 0, 0, 1900},
                                                {30, 1, 0, 366 + 4},
                                                {60, 1, 0, 642 + 10},
                                                {99, 2, 0, 1000 + 20},
                                                {99, 2, 1, 1000 + 38}}) {
    SetConfig("GrowLevelMode", float(growMode));
    auto hero = DataCharacterHero::Create(HeroMaster::Get(9002), {Piece(Armor)}, level, growLevel);
    EXPECT_EQ(hero->PlainHp(), hp) << level;
    EXPECT_EQ(hero->RemainHp(), hp);
    EXPECT_EQ(hero->Hp(), hp + 1000);
  }
  EXPECT_EQ(DataCharacterHero::CreateHeroForIcon(-5)->Master(), HeroMaster::GetList().First());
}

TEST_F(HeroData, WornAbilitiesCompoundOnAscensionAndAllOthers) {
  int32_t tenth = Status("MaxHp", "Percent", 100);
  auto hero = Hero({Piece(Armor, {tenth})});
  hero->UpdateLabAbility(Abilities({tenth, tenth}));
  // Both upgrades are of type Hp and the later one counts: 250 thousandths of 2000 are 500, and
  // the 900 gives nothing. The lab's two tenths add up to 400, and the armour's tenth is then
  // taken of 2900.
  hero->UpdateAscendUpgrades({AscendUpgradeOf("Hp", 900), AscendUpgradeOf("Hp", 250)}, {});
  // 2,000 of level and armour; the later upgrade and the lab take their shares of that; the armour's ability of all.
  EXPECT_EQ(hero->Hp(), 2000 + 500 + 400 + 290);

  hero->ResetAbilityForDisplay();
  EXPECT_EQ(hero->Hp(), 2500);
  hero->UpdateAbilitySkill();
  EXPECT_EQ(hero->Hp(), 3190);

  auto old = Hero({Piece(Armor)});
  // 2,000,000,000 thousandths of 2000 make 4,000,000,000, more than a signed 32-bit number can
  // hold.
  old->UpdateAscendUpgrades({AscendUpgradeOf("Hp", 2'000'000'000)}, {});
  EXPECT_GT(old->Hp(), 3'999'000'000);
}

// The hero has 1000 HP, the upgrade adds 100 and the status stands for a half. Switched on, the
// status takes its half of the bare 1000 (1600), as equipment of the 1100 (1650), or by upgrade of
// the upgrade's 100 (1150). The flat cut of 7 doesn't depend on that choice.
TEST_F(HeroData, SettingsDecideHowTheStatusOfAscensionCounts) {
  auto status = Abilities({Status("MaxHp", "Percent", 500), Status("DamageReducePure", "Default", 7)});
  struct Case {
    float system, byUpgrade, asEquipment;
    int32_t hp, cut;
  };
  for (auto [system, byUpgrade, asEquipment, hp, cut] :
       {Case{0, 0, 0, 1100, 0}, {1, 0, 0, 1600, 7}, {1, 0, 1, 1650, 7}, {1, 1, 0, 1150, 7}}) {
    SetConfig("AscendStatusSystem", system);
    SetConfig("AscendStatusApplyUpgrade", byUpgrade);
    SetConfig("AscendStatusEquipSkill", asEquipment);
    auto hero = Hero();
    hero->UpdateUpgrades({AscendUpgradeOf("Hp", 100)}, status, {});
    EXPECT_EQ(hero->Hp(), hp);
    EXPECT_EQ(hero->DamageCut(), cut);
  }
}

// Each case wears a sword with a single ability and reads one stat. The sword lifts Atk to 1100
// but leaves AtkSkill at 1000. Ten counts in tenths, so 35 is 3.5 and shows as 4. HpUpByAttack
// adds a tenth of 1100, DashSpeed half its value on top of 500. A bow bonus does nothing for a
// sword, and an unknown kind lands in ItemRange.
TEST_F(HeroData, EachKindOfStatusReachesItsStat) {
  using H = DataCharacterHero;
  struct Case {
    const char *kind, *apply;
    int32_t value;
    std::function<double(const H&)> stat;
    double expected;
  };
  for (auto& [kind, apply, value, stat, expected] : std::vector<Case>{
           {"Attack", "Percent", 100, &H::AtkSkill, 1100},
           {"AttackNormal", "Ten", 25, &H::Atk, 1103},
           {"AttackSkill", "Ten", 25, &H::AtkSkill, 1002},
           {"AttackUpByHp", "Percent", 10, &H::AtkSkill, 1010},
           {"HpUpByAttack", "Percent", 100, &H::Hp, 1110},
           {"AttackSpeedSword", "Percent", 100, &H::AtkSpeed, 110},
           {"AttackSpeedBow", "Percent", 100, &H::AtkSpeed, 100},
           {"AttackSkillSword", "Default", 5, &H::AtkSkill, 1005},
           {"Critical", "Ten", 35, &H::Critical, 4},
           {"ManaPure", "Percent", 30, &H::Mana, 130},
           {"RecoveryManaUp", "Default", 2, &H::RecoveryMana, 2},
           {"HealBonus", "Default", 250, &H::HealRate, 0.25},
           {"DashSpeed", "Default", 100, &H::DashSpeed, 550},
           {"DashSpeed", "Default", 1, &H::DashSpeed, 500},
           {"DashSpeed", "Default", -3, &H::DashSpeed, 498},
           {"Splash", "Default", 20, &H::Splash, 320},
           {"Misspelt", "Misspelt", 9, &H::ItemRange, 9},
           {"PropertyUpFire", "Default", 70, [](const H& hero) { return hero.GetPropertyUp("Fire"); }, 70},
           {"PropertyUpFire", "Default", 70, [](const H& hero) { return hero.GetPropertyMana("Fire"); }, 0}}) {
    EXPECT_EQ(stat(*Hero({Piece(Sword, {Status(kind, apply, value)})})), expected) << kind << " " << value;
  }
}

// Level 75 counts as 60 because of the setting. The average isn't taken over the two worn pieces,
// which would give 10: 21 levels shared by four make 5.25, hence 5. The bow's ability goes by the
// bow's own level, 2 * 11 = 22.
TEST_F(HeroData, GrowingAbilitiesCountTheirLevelUpToALimit) {
  SetConfig("StatusCharacterLevelMax", 60);
  int32_t byLevel = Status("HpPure", "Default", 1, "StatusByLevel");
  auto hero = Hero({Piece(Sword, {byLevel, Status("ManaPure", "Default", 1, "StatusByEquipLevelAverage")}, 10),
                    Piece(Bow, {Status("Evasion", "Default", 2, "StatusByEquipLevel")}, 11)});
  hero->UpdateLevel(75);
  EXPECT_EQ(hero->Hp(), 1060);
  EXPECT_EQ(hero->Mana(), 105);
  EXPECT_EQ(hero->Evasion(), 22);

  // A limit in the ability's own row takes the place of the setting's 60, so all 75 levels count.
  EquipSkillMaster::Get(byLevel)->MaxLevel = 80;
  hero->UpdateAbilitySkill();
  EXPECT_EQ(hero->Hp(), 1075);
}

TEST_F(HeroData, OwnAbilitiesUnlockByGrowLevel) {
  // The row with ApplyType All adds nothing to this hero's evasion, which would otherwise be 10 at
  // grow level 2 and 20 at 3. The row without an ability is passed over. Doubled braces become
  // single ones in Format.
  AddRows(&HeroAbilityMaster::id, Format(R"([{{"id": 9001, "GroupKey": 9001, "Level": 3, "EquipSkillId": {0}}},
    {{"id": 9002, "GroupKey": 9001, "ApplyType": "All", "EquipSkillId": {0}}}, {{"id": 9003, "GroupKey": 9001}}])",
                                         Status("Evasion", "Default", 10)));
  auto hero = Hero();
  for (auto [growLevel, evasion] : {std::pair{2, 0}, {3, 10}}) {
    hero->UpdateGrowLevel(growLevel);
    EXPECT_EQ(hero->Evasion(), evasion);
  }
}

// Skills that change other things, such as the level of a piece or the number of slots, must start
// from the plain values at each recalculation. The second round would show anything added twice.
TEST_F(HeroData, SideEffectsOfHeroSkillsDoNotPileUp) {
  SetConfig("EquipRuneSystem", 1);
  AddRows(&MonsterDamageBonusMaster::SkillId, R"([{"SkillId": "T", "SkillValue": 50}])");
  AddRows(&DamageReduceMaster::id, R"([{"id": 9001, "Key": "T"}, {"id": 9002, "Key": "T"}])");
  auto sword = Piece(
      Sword, {HeroSkill("EquipLevelAll", 3), HeroSkill("EquipLevelRunes", 2), HeroSkill("EquipStatusUp", 60),
              Status("EquipStatusUp", "Default", 40), HeroSkill("EquipStatusUpHp", 200), HeroSkill("RerollCountAdd", 2),
              HeroSkill("RandomAbilitySlotAdd", 1), HeroSkill("RandomAbilitySlotAttack", 5),
              Ability("MonsterDamageBonus", "T"), Ability("DamageReduce", "T"), Ability("HeroSkill", "NoSuchSkill")});
  auto hero = Hero({sword, Piece(Armor)});
  hero->ChangeRune(Piece(Rune, {Status("Evasion", "Default", 10)}, 4), nullptr);

  for (int32_t run = 0; run < 2; ++run) {
    EXPECT_EQ(sword->Level(), 4);
    EXPECT_EQ(hero->Evasion(), 60);
    // 60 and 40 thousandths together raise what the pieces give by a tenth: the sword's 100 to 110
    // and the armour's 1000 to 1100, which EquipStatusUpHp raises by a further fifth to 1320.
    EXPECT_EQ(hero->Atk(), 1110);
    EXPECT_EQ(hero->Hp(), 1000 + 1320);
    EXPECT_EQ(hero->RerollCount(), 2);
    EXPECT_EQ(hero->GetMainSkillSlotCount(E_MainSkillSlot::Support), 3);
    EXPECT_EQ(hero->GetMainSkillSlotCount(E_MainSkillSlot::Attack), 4);
    EXPECT_EQ(hero->DamageBonus().Count(), 1);
    EXPECT_EQ(hero->DamageReduceList().Count(), 2);
    hero->UpdateAbilitySkill();
  }
  SetConfig("EquipRuneSystem", 0);
  hero->UpdateAbilitySkill();
  EXPECT_EQ(hero->Evasion(), 0);
  // A piece that is taken off loses the three levels that the skill had added.
  hero->ChangeEquip(Piece(Sword), sword);
  EXPECT_EQ(sword->Level(), 1);
}

// The pieces are numbered 1 to 4 in the order they are made. A weapon change is told before the
// change of pieces, with Atk already at 1000 + 100 + 50, the last from the lab's sword bonus. A
// rune is told in two steps, first off, then changed.
TEST_F(HeroData, ChangesAreToldInOrderWhenTheNumbersAreComplete) {
  auto bow = Piece(Bow), sword = Piece(Sword), rune = Piece(Rune), otherRune = Piece(Rune);
  auto hero = Hero({bow});
  hero->UpdateLabAbility(Abilities({Status("AttackSword", "Default", 50)}));
  std::vector<std::string> events;
  auto uid = [](const Ref<DataEquip>& piece) { return piece ? piece->Uid() : 0; };
  Subscription weapons = hero->OnWeaponChange().Subscribe(
      [&](Ref<DataEquipWeapon> weapon) { events.push_back(Format("weapon {0}: {1}", weapon->Uid(), hero->Atk())); });
  Subscription pieces = hero->OnEquipChange().Subscribe(
      [&](Ref<DataEquip> off, Ref<DataEquip> on) { events.push_back(Format("{0} to {1}", uid(off), uid(on))); });

  hero->ChangeEquip(sword, bow);
  hero->ChangeEquip(sword, nullptr);
  hero->ChangeRune(otherRune, rune);
  EXPECT_THAT(events, testing::ElementsAre("weapon 2: 1150", "1 to 2", "weapon 2: 1150", "0 to 2", "3 to 0", "3 to 4"));

  hero->ChangeEquip(Piece(Armor), sword);
  EXPECT_FALSE(hero->Weapon());
  EXPECT_EQ(hero->DataEquipWeapon()->Master()->id, 1);
}

// The ids from 990300 on form a family in which the next level replaces the one before, so evasion
// goes 100, 101, 102 and isn't summed. At the last level a pick replaces 990302 by itself. The
// single ability stacks instead: two picks, two dashes.
TEST_F(HeroData, PicksOfAFamilyBecomeItsNextLevel) {
  for (int32_t level : {0, 1, 2}) Status("Evasion", "Default", 100 + level, "Status", 990'300 + level);
  int32_t single = Status("DashCount", "Default", 1);
  auto hero = Hero();
  std::pair<int32_t, int32_t> told;
  Subscription picks =
      hero->OnAddRandomAbilty().Subscribe([&](Ref<DataCharacterAbility> added, Ref<DataCharacterAbility> replaced) {
        told = {added->EquipSkillId(), replaced ? replaced->EquipSkillId() : 0};
      });

  struct Case {
    int32_t pick;
    bool isSpecial;
    int32_t added, replaced, evasion, dashes;
  };
  for (auto [pick, isSpecial, added, replaced, evasion, dashes] : {Case{990'300, false, 990'300, 0, 100, 0},
                                                                   {single, false, single, 0, 100, 1},
                                                                   {990'300, true, 990'301, 990'300, 101, 1},
                                                                   {single, false, single, 0, 101, 2},
                                                                   {990'300, false, 990'302, 990'301, 102, 2},
                                                                   {990'300, false, 990'302, 990'302, 102, 2}}) {
    auto ability = DataCharacterAbility::Create(pick);
    isSpecial ? hero->AddSelectSpecialAbility(ability) : hero->AddSelectRandomAbility(ability);
    EXPECT_EQ(told, std::pair(added, replaced));
    EXPECT_EQ(hero->Evasion(), evasion);
    EXPECT_EQ(hero->DashCount(), dashes);
  }

  auto gifted = Hero({Piece(Sword, {Ability("StartRandomAbility", "990300"), Ability("StartRandomAbility", "x")})});
  gifted->AddSelectRandomAbility(DataCharacterAbility::Create(990'300));
  EXPECT_EQ(gifted->Evasion(), 101);
  EXPECT_EQ(gifted->SelectRandomAbilities().Count(), 2);
}

// The card's level 5 rises by the 2 that names no slot, not by the 7 meant for Attack. At level 7
// the skill is worth 1000 + 6 * 100 = 1600. Icon and id come from the card.
TEST_F(HeroData, MainSkillsGrantActiveSkillsAtTheLevelThatHeroSkillsAdd) {
  AddRows(&HeroActiveSkillMaster::id, R"([{"id": 9001, "SkillValue": 1000, "AddSkillByLevel": 100}])");
  AddRows(&MainSkillMaster::pId,
          Format(R"([{{"pId": 9001, "Key": 901, "SkillSlot": "ActiveSkill", "Icon": "card", "EquipSkill": {0},
                       "HaveSkill2": {1}}}])",
                 HeroSkill("ActiveSkillAdd", 0, R"("SkillId": "9001", "Param2": 1)"), Status("Evasion", "Default", 5)));
  auto sword =
      Piece(Sword, {HeroSkill("MainSkillLevelUp", 2), HeroSkill("MainSkillLevelUp", 7, R"("SkillId": "Attack")")});
  auto hero = Hero({sword});
  auto card = New<DataMainSkill>(901, 5, 1);
  hero->UpdateMainAbility(E_MainSkillSlot::ActiveSkill, {card}, {card});

  ASSERT_EQ(hero->ActiveSkills().Count(), 1);
  auto skill = hero->ActiveSkills().First();
  EXPECT_EQ(skill->SkillValue(), 1600);
  EXPECT_EQ(skill->HeroAttackType(), E_HeroAttackType::Normal);
  EXPECT_EQ(skill->Icon(), "card");
  EXPECT_EQ(skill->IdForMainSKill(), 901);
  for (int32_t level : {7, 5}) {
    EXPECT_EQ(card->DisplayAbility()->Level(), level);
    hero->ChangeEquip(Piece(Sword), sword);
  }

  // The second argument lists the equipped cards, the third the owned ones. A card that is merely
  // owned keeps giving its evasion, while its active skill goes.
  hero->UpdateMainAbility(E_MainSkillSlot::ActiveSkill, {}, {card});
  EXPECT_TRUE(hero->ActiveSkills().empty());
  EXPECT_EQ(hero->Evasion(), 5);
}

/*
 * Walks the tables as they are loaded, without rows of its own, and checks that their entries can
 * be built, shown and felt. The helpers for heroes, companions, abilities and skills build each
 * row at a low and a high level and pass its texts to ExpectReadable or ExpectWhole; one test runs
 * them in each of four languages. Other tests look at how rows fit together, and NumbersOf shows
 * whether a bonus changed anything. Each test makes a Player first.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <regex>

#include "domain/HeroRows.h"
#include "domain/data/ability/DataLabAbility.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/rules/score/Formula.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/ability/LabAbilityMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Language.h"
#include "master/define/SkillEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/item/EquipWeaponMaster.h"
#include "master/shop/BuffAdsMaster.h"
#include "master/text/Localize.h"

namespace {
/// Nothing unfilled, no missing key, no value that is no number.
void ExpectWhole(std::initializer_list<std::string> texts, const char* table, int32_t id) {
  // The words are matched by case and by their beginning, so "infinite" would be stopped too. The
  // bracket part finds a key such as [Name] left in place of its text. An empty text passes. The
  // pattern is static, so it is built once for all rows.
  static const std::regex flaw(R"([{}]|<<|\[\w*\]|\b(NaN|nan|inf|Infinity|Error|Unknown))");
  for (const std::string& text : texts) {
    EXPECT_FALSE(std::regex_search(text, flaw)) << table << " " << id << ": " << text;
  }
}

void ExpectReadable(std::initializer_list<std::string> texts, const char* table, int32_t id) {
  ExpectWhole(texts, table, id);
  // A text that is empty or holds nothing but blanks and line breaks fails here, as
  // find_first_not_of then returns npos.
  for (const std::string& text : texts) EXPECT_NE(text.find_first_not_of(" \n"), text.npos) << table << " " << id;
}

void ExpectHeroes() {
  for (const auto& row : HeroMaster::GetList()) {
    for (auto [level, growLevel] : {std::pair{1, 0}, {row->MaxLevel, 100}}) {
      auto hero = DataCharacterHero::Create(row, {}, level, growLevel);
      ExpectReadable({hero->Name(), hero->Desc()}, "hero", row->id);
      EXPECT_TRUE(hero->Hp() > 0 && hero->Atk() > 0 && std::isfinite(hero->RecoveryMana())) << row->id;
      EXPECT_GT(Formula().GetBattleRate(hero), 0);
      for (auto& [name, value] : MembersOf(E_CharacterStatus{}).All()) {
        ExpectReadable({CharacterStatusEntityExtension::GetName(E_CharacterStatus(value))}, "stat", value);
        auto entry = CharacterStatusEntityExtension::GetStatusEntity(hero, E_CharacterStatus(value));
        // Each status needs a name, but one without an entry is skipped after that. The entry is
        // given its hero before its text is read.
        if (!entry) continue;
        EXPECT_TRUE(entry->GetIcon()) << name;
        entry->SetHero(hero);
        ExpectReadable({entry->GetString()}, "stat", value);
      }
    }
  }
}

template <class Companion, class Row>
void ExpectCompanions(E_GlobalConfig maxLevel) {
  for (const auto& row : Row::GetList()) {
    for (int32_t level : {1, GlobalConfigMaster::GetInt(maxLevel)}) {
      auto ally = New<Companion>(row, level);
      ExpectReadable({ally->Name(), ally->Desc(), ally->AttackRateForDisplay(), ally->MainAttackType()}, "ally",
                     row->id);
      EXPECT_TRUE(ally->Hp() > 0 && ally->Scale() > 0) << row->id;
    }
  }
}

void ExpectAbilities() {
  auto hero = DataCharacterHero::CreateHeroForIcon(0);
  for (const auto& row : EquipSkillMaster::GetList()) {
    for (auto [level, roll, awakening] : {std::tuple{1, 0, 1}, {1, 1, 1}, {300, 1000, 10}}) {
      auto ability = New<DataCharacterAbility>(row, roll, level, level, level, awakening);
      ExpectReadable({ability->Name(), ability->DescResult()}, "ability", row->id);
      ExpectWhole({ability->DescDetailForRandomAbility(), ability->DescDetailForRandomAbilityResultOnly(),
                   ability->DescResultForMainSkill(), ability->TextProperties()},
                  "ability", row->id);
      // One hero serves all rows: each call replaces the buff of the row before, so a failure
      // belongs to the row it names. Adding the two numbers checks both at once, since a sum with
      // an infinite or undefined part isn't finite.
      hero->UpdateBuffAbility({ability});
      EXPECT_TRUE(hero->Hp() > 0 && std::isfinite(hero->RecoveryMana() + hero->HealRate())) << row->id;
    }
  }
}

void ExpectSkills() {
  for (const auto& row : HeroActiveSkillMaster::GetList()) {
    for (int32_t level : {1, std::max(row->MaxLevel, 1)}) {
      DataHeroActiveSkill skill(row, level);
      ExpectReadable({skill.Name(), skill.Desc()}, "active skill", row->id);
    }
  }
  for (const auto& row : MainSkillMaster::GetList()) {
    // The card is built from Key rather than from the row, so the row's Index goes along as the
    // awakening of the low case.
    for (auto [level, awakening] : {std::pair{1, row->Index}, {row->MaxLevel, row->MaxAwaken}}) {
      DataMainSkill card(row->Key, level, awakening);
      ExpectReadable({card.Name(), card.Desc()}, "card", row->Key);
      for (const auto& owned : card.DisplayHaveSkills())
        ExpectReadable({owned->DescResultForMainSkill()}, "card", row->Key);
      for (const std::string& line : card.GetAwakenInfos()) ExpectReadable({line}, "card", row->Key);
    }
  }
}

/// All that a bonus can raise.
std::vector<double> NumbersOf(const DataCharacterHero& hero) {
  std::vector<double> numbers;
  // The fold pushes its arguments from left to right as doubles. Order and length are the same for
  // each hero, so a caller can compare two results as whole vectors. A stat left out here would
  // make its bonus look as if it did nothing.
  auto add = [&](auto... more) { (numbers.push_back(double(more)), ...); };
  add(hero.Hp(), hero.Atk(), hero.AtkSkill(), hero.RecoveryHp(), hero.HealRate(), hero.RecoveryMana(), hero.Mana());
  add(hero.AtkSpeed(), hero.AtkWeaponBonus(), hero.Splash(), hero.PetAttackUp());
  add(hero.Critical(), hero.CriticalDamage(), hero.CriticalSkill(), hero.CriticalDamageSkill());
  add(hero.SuperCritical(), hero.SuperCriticalSkill());
  add(hero.Evasion(), hero.DamageReduce(), hero.DamageCut(), hero.DamageReduceList().Count());
  add(hero.MoveSpeed(), hero.DashSpeed(), hero.DashCount(), hero.DashCoolTimeReduce(), hero.ItemRange());
  add(hero.Coin(), hero.Exp(), hero.CoinDrop(), hero.ExpDrop(), hero.DamageBonus().Count());
  add(hero.SkillUpNormal(), hero.SkillUpHold(), hero.SkillUpSpecial(), hero.SkillUpDash());
  for (const auto& row : SkillPropertyMaster::GetList()) {
    SkillPropertyId property(row->SkillType);
    add(hero.GetPropertyUp(property), hero.GetPropertyCooltime(property), hero.GetPropertyMana(property));
  }
  return numbers;
}

void ExpectLab() {
  for (const auto& row : LabAbilityMaster::GetList()) {
    DataLabAbility step(row);
    DataLabAbilityGroup group(row->GroupId);
    ExpectReadable({step.Name(), step.Desc(), group.Name(), group.Tip(), group.Desc()}, "lab", row->id);
    EXPECT_TRUE(group.NeedItem());
  }
}
}  // namespace

// The objects are built anew in each language. Eng comes last and nothing sets the language back,
// so English is what stays set.
TEST(HeroTables, EveryRowCanBeShownAtItsLowestAndHighestLevelInEveryLanguage) {
  Player player;
  for (E_Language language : {E_Language::Kor, E_Language::Jpn, E_Language::Chn, E_Language::Eng}) {
    SCOPED_TRACE(ToText(language));
    Localize::SetLanguage(language);
    ExpectHeroes();
    ExpectCompanions<DataCharacterPet, PetMaster>(E_GlobalConfig::MaxPetLevel);
    ExpectCompanions<DataCharacterSupporter, SupporterMaster>(E_GlobalConfig::MaxSupporterLevel);
    ExpectAbilities();
    ExpectSkills();
    ExpectLab();
  }
}

/// The skill or ability that an ability makes stronger or changes; empty where it does neither.
std::string ChangedBy(const HeroSkillMaster& skill) {
  // What Param1 refers to depends on the type: here it is the id of an ability, below that of an
  // active skill. A type that fits neither gives an empty name, and its row goes unchecked.
  if (skill.SkillType == "RandomAbilityUpgrade") return DataCharacterAbility::Create(skill.Param1)->Name();
  const bool changesActiveSkill =
      skill.SkillType.starts_with("ChangeActiveSkill") || skill.SkillType == "ManaReduceActiveSkill";
  return changesActiveSkill ? DataHeroActiveSkill(HeroActiveSkillMaster::Get(skill.Param1), 1).Name() : "";
}

TEST(HeroTables, AnAbilityNamesWhatItChangesAsThatIsCalled) {
  Player player;
  int32_t checked = 0;
  for (E_Language language : {E_Language::Kor, E_Language::Jpn, E_Language::Chn, E_Language::Eng}) {
    Localize::SetLanguage(language);
    for (const auto& row : EquipSkillMaster::GetList()) {
      const auto skill = row->SkillType == "HeroSkill" ? HeroSkillMaster::Get(row->SkillId) : nullptr;
      const std::string changed = skill ? ChangedBy(*skill) : "";
      if (changed.empty()) continue;
      const auto ability = DataCharacterAbility::Create(row->id);
      EXPECT_THAT(ability->DescHeader() + ability->DescResult(), testing::HasSubstr(changed)) << row->id;
      ++checked;
    }
  }
  // Without this the test would also pass if not a single row had been compared.
  EXPECT_GT(checked, 0);
}

// Each of the three kinds of slot has to grow between grow levels 0 and 40, and at least one has
// to reach its maximum by then. A true comparison adds 1 to full.
TEST(HeroTables, EveryHeroOpensMoreSkillSlotsByGrowing) {
  Player player;
  for (const auto& row : HeroMaster::GetList()) {
    SCOPED_TRACE(row->id);
    int32_t full = 0;
    for (auto kind : {E_MainSkillSlot::Attack, E_MainSkillSlot::Support, E_MainSkillSlot::ActiveSkill}) {
      auto slots = [&](int32_t growLevel) {
        return DataCharacterHero::Create(row, {}, 1, growLevel)->GetMainSkillSlotCount(kind);
      };
      EXPECT_GT(slots(40), slots(0));
      full += slots(40) == DataCharacterHero::Create(row, {}, 1, 0)->GetMainSkillSlotMaxCount(kind);
    }
    EXPECT_GE(full, 1);
  }
}

/// The hero window lists them as they stand in the table.
TEST(HeroTables, AbilitiesAreListedInTheOrderInWhichTheyOpen) {
  Player player;
  std::map<int32_t, int32_t> latest;
  for (const auto& row : HeroAbilityMaster::GetList()) {
    // std::exchange stores this row's level and returns the one before it in the same group, or 0
    // for the first. Levels 1, 3, 3 pass and 3, 1 fails; rows of different groups may be mixed.
    EXPECT_GE(row->Level, std::exchange(latest[row->GroupKey], row->Level)) << row->id;
  }
  EXPECT_FALSE(latest.empty());
}

// A bonus may need a certain kind of weapon, so there is a hero for each weapon up to grade 1, and
// it is enough if one of them feels the bonus.
TEST(HeroTables, EveryBonusReachesAHeroWithTheRightWeapon) {
  Player player;
  List<Ref<DataCharacterHero>> heroes;
  for (const auto& weapon : EquipWeaponMaster::GetList()) {
    if (weapon->Grade > 1) continue;
    heroes.Add(DataCharacterHero::Create(HeroMaster::Get(11), {DataEquip::Create(weapon->id, 50, 1, 0, 10, 0)}, 50, 0));
  }
  for (const auto& row : EquipSkillMaster::GetList()) {
    if (row->SkillType == "HeroSkill" || row->SkillType == "StartRandomAbility") continue;
    auto ability = New<DataCharacterAbility>(row, 500, 1, 10, 10, 1);
    bool isFelt = std::ranges::any_of(heroes, [&](const Ref<DataCharacterHero>& hero) {
      // The ability of an earlier row may still be on this hero, so it is cleared before the first
      // reading.
      hero->UpdateAllCharacterAbility({});
      auto before = NumbersOf(*hero);
      hero->UpdateAllCharacterAbility({ability});
      return NumbersOf(*hero) != before;
    });
    EXPECT_TRUE(isFelt) << row->id << " " << row->SkillId;
  }
}

TEST(HeroTables, NoWeaponThrowsMonstersSoFarThatTheHeroHasToFetchThem) {
  Player player;
  for (const auto& row : EquipWeaponMaster::GetList()) {
    const auto weapon = As<DataEquipWeapon>(DataEquip::Create(row->id, 1, 1, 0, 10, 0));
    for (auto& script : weapon->MissileBaseScripts()) {
      for (auto& entry : script->Scripts()) EXPECT_LE(entry->DataMissile->Knockback(), 150) << script->Id();  // 3 units
    }
  }
}

// The two gifts from gear are there before the first pick, so as many picks as the family has
// levels run on past its last one. The list has to stay filled at each step.
TEST(HeroTables, AnAbilityThatGearGrantsStaysWhenItIsChosenToo) {
  Player player;
  auto hero = DataCharacterHero::CreateHeroForIcon(0);
  for (const auto& row : EquipSkillMaster::GetList()) {
    if (row->SkillType != "StartRandomAbility") continue;
    auto gear = DataCharacterAbility::Create(row->id);
    hero->UpdateAllCharacterAbility({gear, gear});  // a weapon and a ring
    ASSERT_FALSE(hero->CurrentRandomAbilities().empty()) << row->id;

    const int32_t family = hero->CurrentRandomAbilities().First()->ConvertRandomAbilityIdGroup();
    for (int32_t level = 0; level < EquipSkillMaster::Get(family)->MaxLevel; ++level) {
      hero->AddSelectRandomAbility(DataCharacterAbility::Create(family));
      EXPECT_FALSE(hero->CurrentRandomAbilities().empty()) << row->id;
    }
  }
}

/// What is picked, owned or bought for a while takes its share before the ascension's upgrades, what is worn after
/// them.
TEST(HeroTables, AnAbilityThatCountsForLessAndLessAfterAscensionsNamesWhatItCountsOn) {
  // The heroes share level and gear, but one has each ascension upgrade at 100. A bonus taken
  // before the upgrades shrinks against the larger total: 200 on 1000 is a fifth, on 10000 a
  // fiftieth. Where the share falls below half, the description has to say what it counts on;
  // elsewhere it must not.
  Player player;
  auto young = DataCharacterHero::Create(HeroMaster::Get(11), {DataEquip::Create(11201, 50, 1)}, 50, 0);
  auto ascended = DataCharacterHero::Create(HeroMaster::Get(11), {DataEquip::Create(11201, 50, 1)}, 50, 0);
  ascended->UpdateAscendUpgrades(
      AscendUpgradeMaster::GetList().Select([](auto& row) { return New<DataAscendUpgrade>(row, 100); }), {});
  auto shares = [](DataCharacterHero& hero, const Ref<DataCharacterAbility>& ability) {
    auto stats = [&] {
      return std::array<double, 4>{double(hero.Atk()), double(hero.AtkSkill()), double(hero.Hp()),
                                   double(hero.RecoveryHp())};
    };
    hero.UpdateBuffAbility({});
    const auto before = stats();
    hero.UpdateBuffAbility({ability});
    double most = 0;
    // The largest gain of the four stats counts, 0.2 for a rise from 1000 to 1200. With most as
    // the first argument, std::max keeps it when a stat is 0 both times and the quotient is no
    // number.
    for (size_t i = 0; i < before.size(); ++i) most = std::max(most, stats()[i] / before[i] - 1);
    return most;
  };

  // The set keeps an ability once even if several tables name it. Cards add their HaveSkill1, and
  // their EquipSkill as well if they belong to the Support slot.
  std::set<int32_t> abilities;
  for (auto& row : EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(100001)) abilities.insert(row->TargetId);
  for (auto& row : BuffAdsMaster::GetList()) abilities.insert(row->EquipSkill);
  for (auto& row : MainSkillMaster::GetList()) {
    abilities.insert(row->HaveSkill1);
    if (row->SkillSlot == "Support") abilities.insert(row->EquipSkill);
  }
  int32_t shrinking = 0;
  for (int32_t id : abilities) {
    const auto ability = DataCharacterAbility::Create(id);
    const bool shrinks = shares(*ascended, ability) < shares(*young, ability) / 2;
    // The phrase is English, so that language has to be set. An ability that moves none of the
    // four stats has 0 for both shares and doesn't count as shrinking.
    EXPECT_EQ(shrinks, ability->Desc().ends_with("of hero and gear")) << id << ": " << ability->DescResult();
    shrinking += shrinks;
  }
  EXPECT_GT(shrinking, 0);
}

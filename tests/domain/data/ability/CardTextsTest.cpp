/*
 * Holds the card and active skill texts against the tables in four languages. One test gathers the
 * numbers that a skill's row and the rows it names contain, pulls each number with its unit out of
 * the text, and asks whether one can be converted into the other. The other test strips the
 * figures and requires that equal wording goes with an equal name. Both switch the shared language
 * as they go and set it back to English at the end.
 */
#include <gtest/gtest.h>
#include <cmath>
#include <map>
#include <regex>
#include <set>

#include "domain/Player.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "engine/core/Fields.h"
#include "engine/core/Format.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/attack/DamageReduceMaster.h"
#include "master/attack/MissileMaster.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/attack/RadiusDamageMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/companion/PetMaster.h"
#include "master/define/E_Language.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/StatusSkillMaster.h"
#include "master/text/Localize.h"

namespace {

/// Finds the numbers of a skill's row, and of all rows that this names; seconds in thousandths.
class SkillNumbers {
public:
  SkillNumbers() {
    AddTable(&TimeEffectMaster::SkillId);
    AddTable(&RadiusDamageMaster::SkillId);
    AddTable(&MissilePropertyMaster::SkillId);
    // Several rows can share a key, as the missile script test with its two Volley rows shows, so
    // the index is a multimap and a name leads to each of them.
    AddTable(&MissileScriptMaster::Key);
    AddTable(&MissileMaster::MissileId);
    AddTable(&MonsterDamageBonusMaster::SkillId);
    AddTable(&DamageReduceMaster::Key);
    AddTable(&StatusSkillMaster::SkillId);
    AddTable(&PetMaster::id);
  }

  // Walks the fields of a row and follows text fields that match a key in the index. The depth
  // ends the walk where rows name each other in a circle: with 3, rows up to three names away are
  // counted.
  std::set<double> Of(Object& row, int32_t depth = 3) const {
    std::set<double> numbers;
    for (auto& field : FieldsOf(row)) {
      using enum FieldType::Kind;
      // Signs are dropped, since a text may tell a loss of 200 as "20% less".
      if (field.Type->GetKind() == Int32) numbers.insert(std::abs(*static_cast<int32_t*>(field.Value)));
      // Float columns are scaled to match the integer ones: 2.5 becomes 2500.
      if (field.Type->GetKind() == Float) numbers.insert(std::abs(*static_cast<float*>(field.Value)) * 1000.0);
      if (field.Type->GetKind() != Text || depth == 0) continue;
      auto [from, to] = _rows.equal_range(*static_cast<std::string*>(field.Value));
      for (auto named = from; named != to; ++named) {
        // A row's own key is a text field too and would lead straight back to the row.
        if (named->second != &row) numbers.merge(Of(*named->second, depth - 1));
      }
    }
    // A zero left in the set would make "100%" follow from an empty column, by way of (1000 - 0) /
    // 10.
    numbers.erase(0);
    return numbers;
  }

private:
  template <class Table, class Key>
  void AddTable(Key Table::* key) {
    for (auto& row : Table::GetList()) _rows.emplace(Format("{0}", (*row).*key), row);
  }

  std::multimap<std::string, Ref<Object>> _rows;
};

/// Rows hold thousandths and milliseconds, texts tell percent and seconds.
bool Follows(double told, const std::string& unit, const std::set<double>& numbers) {
  // The tolerance absorbs float columns: 1.1f times 1000 is not exactly 1100.
  auto is = [told](double value) { return std::abs(value - told) < 1e-4; };
  return std::ranges::any_of(numbers, [&](double number) {
    // 150 allows 15% and also what is left of the whole, 85%.
    if (unit == "%") return is(number / 10) || is((1000 - number) / 10);
    // Without a unit, 250 allows 250 itself, the factor 1.25 and 4 times a second.
    if (unit.empty()) return is(number) || is(1 + number / 1000) || is(1000 / number);  // "4 times a second"
    return is(number / 1000);
  });
}

/// What texts reckon out of several numbers or round, what rows hold in another way, and what stands in the code.
const std::set<std::string> workedOut{"ComboStrike%", "SecondWind%", "SecondWinds", "ExtraShot", "ExtraShot%",
                                      "Rally",        "Harmony",     "151",         "111s",      "OrbitingBladess",
                                      "166s",         "Spellblade%", "WildSwings"};

TEST(CardTexts, EveryNumberFollowsFromTheTables) {
  Player player;
  SkillNumbers tables;
  // Tags and placeholders go first, as digits inside them are not told to the player. The word
  // boundary after s keeps "3 shots" from being read as 3 seconds.
  const std::regex level("\\d$"), mark("<[^>]*>|\\{[^}]*\\}"), numberWithUnit(R"((\d+(?:\.\d+)?)\s?(%|s\b|초|秒)?)");
  auto check = [&](const std::string& skill, std::string text, const std::set<double>& numbers) {
    text = std::regex_replace(text, mark, "");
    for (std::sregex_iterator found(text.begin(), text.end(), numberWithUnit), end; found != end; ++found) {
      std::string unit = (*found)[2];
      // The Korean and Chinese signs for seconds become "s", so one exemption serves all
      // languages.
      if (!unit.empty() && unit != "%") unit = "s";
      if (workedOut.contains(skill + unit)) continue;
      EXPECT_TRUE(Follows(std::stod((*found)[1]), unit, numbers)) << skill << ": " << found->str() << " in " << text;
    }
  };
  for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
    Localize::SetLanguage(language);
    for (auto& row : EquipSkillMaster::GetList()) {
      auto skill = row->SkillType == "HeroSkill" ? HeroSkillMaster::Get(row->SkillId) : nullptr;
      if (!skill || skill->SkillType == "ActiveSkillAdd") continue;
      auto card = DataCharacterAbility::Create(row->id);
      // Cutting the last digit off the id lets the levels of a skill share one exemption.
      check(std::regex_replace(skill->HeroSkillId, level, ""), card->DescHeader() + " " + card->DescResult(),
            tables.Of(*skill));
    }
    for (auto& row : HeroActiveSkillMaster::GetList()) {
      check(std::to_string(row->id), Localize::GetDesc(row), tables.Of(*row));
    }
  }
  Localize::SetLanguage(E_Language::Eng);
}

TEST(CardTexts, WhatHasAnotherNameIsDescribedInOtherWords) {
  Player player;
  const std::regex figure("<[^>]*>|[0-9.]+");
  for (auto language : {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn}) {
    Localize::SetLanguage(language);
    std::map<std::string, std::string> names;
    auto check = [&](const std::string& text, const std::string& name) {
      // try_emplace keeps the name that came first with a text; a later card with the same words
      // has to bear that name.
      EXPECT_EQ(names.try_emplace(text, name).first->second, name) << text;
    };
    for (auto& row : EquipSkillMaster::GetList()) {
      auto card = DataCharacterAbility::Create(row->id);
      check(std::regex_replace(card->DescHeader() + " " + card->DescResult(), figure, ""), card->Name());
    }
    for (auto& row : HeroActiveSkillMaster::GetList()) {  // from the first words on
      const std::string text = Localize::GetDesc(row);
      // The search starts at 1 so that a text opening with a placeholder is not cut to nothing.
      // Without a brace the whole text is compared.
      check(text.substr(0, text.find('{', 1)), Localize::GetName(row));
    }
  }
  Localize::SetLanguage(E_Language::Eng);
}

}  // namespace

/*
 * Sums what a skill's properties bring it and applies the sum to a value. Each sum asks Owner
 * while there is one, else HeroData, and stays 0 with neither. Reductions are cut to a configured
 * limit, power is not.
 */
#include "domain/data/skill/SkillBonuses.h"

#include <algorithm>

#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/ports/ISkillOwner.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/hero/SkillPropertyMaster.h"

namespace {
// The limit is configured as a rate, the sum is in thousandths: with a limit of 0.5, 600 becomes
// 500 and 400 stays.
int32_t LimitReduction(int32_t thousandths, E_GlobalConfig key) {
  float limit = GlobalConfigMaster::GetFloat(key);
  return DataCharacterExtension::ConvertIntToRate(thousandths) > limit ? RoundEven(limit * 1000) : thousandths;
}
}  // namespace

void SkillBonuses::SetProperties(const List<Ref<SkillPropertyMaster>>& rows) {
  _properties.clear();
  for (const auto& row : rows) _properties.emplace_back(row->SkillType);
}

Ref<DataCharacterHero> SkillBonuses::Hero() const {
  return Owner ? Owner->DataHero() : Ref<DataCharacterHero>(HeroData.get());
}

// The bonus for several skills of one property comes only with an Owner; HeroData gives the plain
// bonus alone.
int32_t SkillBonuses::PowerUp() const {
  int32_t sum = 0;
  for (SkillPropertyId property : _properties) {
    if (Owner) {
      sum += Owner->GetSkillPropertyUp(property) + SamePropertyUp(property);
    } else if (HeroData) {
      sum += HeroData->GetPropertyUp(property);
    }
  }
  return sum;
}

// Needs Owner. The count is capped first and must then exceed the start count: with start 2, cap 4
// and 20 for each, two skills give 0, three give 60, and five give 80.
int32_t SkillBonuses::SamePropertyUp(SkillPropertyId property) const {
  int32_t each = Owner->GetSamePropertyUp(property);
  if (each < 1) return 0;
  int32_t count = std::min(Owner->DataHero()->CountMainSkillProperty(property),
                           GlobalConfigMaster::GetInt(E_GlobalConfig::SamePropertyUpMaxCount));
  return count > GlobalConfigMaster::GetInt(E_GlobalConfig::SamePropertyUpStartCount) ? each * count : 0;
}

int32_t SkillBonuses::CooltimeReduce(int32_t further) const {
  // Starting from the caller's share puts it under the limit too.
  int32_t sum = further;
  for (SkillPropertyId property : _properties) {
    if (Owner) {
      sum += Owner->GetSkillPropertyCooltimeReduce(property);
    } else if (HeroData) {
      sum += HeroData->GetPropertyCooltime(property);
    }
  }
  return LimitReduction(sum, E_GlobalConfig::LimitReduceCooltimeRate);
}

int32_t SkillBonuses::ManaReduce() const {
  auto hero = Hero();
  if (!hero) return 0;
  int32_t sum = 0;
  for (SkillPropertyId property : _properties) sum += hero->GetPropertyMana(property);
  return LimitReduction(sum, E_GlobalConfig::LimitReduceManaRate);
}

bool SkillBonuses::IsBalanced(int32_t balanceRate) const {
  return balanceRate >= 1 && Owner && Owner->MyTeam() != E_Team::Player;
}

// Value 200 with bonus 500 gives 300; a balance rate of 800 then makes it 240. The balanced way
// stays in float until the end, so it rounds once.
int32_t SkillBonuses::Raise(int32_t value, int32_t bonus, int32_t balanceRate) const {
  if (!IsBalanced(balanceRate)) return value + PerMille(bonus, value);
  float raised = DataCharacterExtension::ConvertIntToRate(bonus) * float(value) + float(value);
  return RoundEven(raised * float(balanceRate) * 0.001f);
}

/*
 * Adds numbers to ability descriptions: the ability's own value, and for an offer also the value
 * of the step below it.
 */
#include "ui/ability/AbilityWords.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

std::string WithAbilityValue(std::string desc, const DataCharacterAbility& ability) {
  const std::string value = ability.DescPoint();
  // A description that already has a digit gets no second number.
  if (value.empty() || ability.IsActiveSKill() || ability.Desc().find_first_of("0123456789") != std::string::npos)
    return desc;
  return desc + " " + Localize::GetWithArgs(E_Localize::MainSkillValueFormat, value);
}

std::string OfferedAbilityDesc(const DataCharacterAbility& ability) {
  const std::string desc = WithAbilityValue(ability.DescDetailForRandomAbility(), ability);
  // The first of a family has no step below it. For the others the id before is looked up: for 103
  // in family 101 that is 102.
  if (ability.EquipSkillId() == ability.ConvertRandomAbilityIdGroup() || ability.IsActiveSKill()) return desc;
  const auto held = DataCharacterAbility::Create(ability.EquipSkillId() - 1, ability.UserValue());
  // `DescPointEx` goes first; `DescPoint` fills in where it is empty.
  const std::string marked = held ? held->DescPointEx() : "",
                    value = held && marked.empty() ? held->DescPoint() : marked;
  return value.empty() ? desc : desc + " " + Format(Localize::Get("RandomAbilityHeldFormat"), value);
}

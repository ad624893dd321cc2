/*
 * Records the abilities picked during a run and announces each pick. Both adders store the pick
 * first, then hand it to SelectAbilityProcess, which finds its stacked form, rebuilds the hero and
 * sends the outcome.
 */
#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/AbilityStacking.h"
#include "domain/data/hero/DataCharacterHero.h"

void DataCharacterHero::AddSelectRandomAbility(Ref<DataCharacterAbility> add) {
  _selectRandomAbilities.Add(add);
  SelectAbilityProcess(add);
}

void DataCharacterHero::AddSelectSpecialAbility(Ref<DataCharacterAbility> add) {
  _selectSpecialAbilities.Add(add);
  SelectAbilityProcess(add);
}

void DataCharacterHero::SelectAbilityProcess(Ref<DataCharacterAbility> add) {
  Ref<DataCharacterAbility> added = add, replaced;
  if (AbilityStacking::Stacks(*add)) {
    // The new pick is already in one of the two lists, so it counts itself.
    int32_t picks = AbilityStacking::CountSame(_selectRandomAbilities, *add) +
                    AbilityStacking::CountSame(_selectSpecialAbilities, *add);
    if (auto stacked = AbilityStacking::AfterPicks(*add, picks)) {
      added = stacked;
      // The entry to be replaced must be found before UpdateAbilitySkill, which builds this cache
      // anew.
      replaced = _cacheSelectRandomAbilities.Find([&](const Ref<DataCharacterAbility>& ability) {
        return ability->ConvertRandomAbilityIdGroup() == add->ConvertRandomAbilityIdGroup();
      });
    }
  }
  UpdateAbilitySkill();
  _subjectAddRandomAbility.Send(added, replaced);
}

AbilityList DataCharacterHero::SelectRandomAbilities() const {
  AbilityList abilities = _cacheStartRandomAbilities.Copy();
  abilities.AddRange(_selectRandomAbilities);
  return abilities;
}

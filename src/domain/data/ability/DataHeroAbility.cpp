/*
 * Pairs each row of the hero ability table with the ability it grants, and settles at construction
 * whether the given level reaches it, so the flag does not follow a later rise in level.
 */
#include "domain/data/ability/DataHeroAbility.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroAbilityMaster.h"

DataHeroAbility::DataHeroAbility(const Ref<HeroAbilityMaster>& master, int32_t myLevel)
    : _master(master),
      _applyType(ParseEnum<E_AbilityApplyType>(master->ApplyType)),
      _ability(DataCharacterAbility::Create(master->EquipSkillId)),
      _isUnLock(myLevel >= master->Level) {}

List<Ref<DataHeroAbility>> DataHeroAbility::CreateGroup(int32_t groupKey, int32_t myLevel) {
  List<Ref<DataHeroAbility>> group;
  for (const auto& row : HeroAbilityMaster::By<&HeroAbilityMaster::GroupKey>(groupKey)) {
    auto ability = New<DataHeroAbility>(row, myLevel);
    // Only rows whose ability could be made get in, so users of the list need no null check on it.
    if (ability->Ability()) group.Add(ability);
  }
  return group;
}

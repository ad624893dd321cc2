/*
 * Collects the abilities that hero or pet groups, laboratory research and bought ascension
 * statuses grant. Each method walks its source, skips what isn't reached or has no ability, and
 * returns a new list, which is empty when nothing applies.
 */
#include "domain/userdata/hero/GrantedAbilities.h"

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/ability/DataLabAbilityGroup.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroAbilityMaster.h"

List<Ref<DataCharacterAbility>> GrantedAbilities::ForAllHeroes(int32_t groupKey, int32_t level) {
  List<Ref<DataCharacterAbility>> abilities;
  for (auto& row : HeroAbilityMaster::By<&HeroAbilityMaster::GroupKey>(groupKey)) {
    // Levels add up: at level 10 the rows for 1 to 10 all count, not just the highest. Rows that
    // apply to anything other than all heroes are left out.
    if (row->Level > level || row->ApplyType != ToText(E_AbilityApplyType::All)) continue;
    if (auto ability = DataCharacterAbility::Create(row->EquipSkillId)) abilities.Add(ability);
  }
  return abilities;
}

List<Ref<DataCharacterAbility>> GrantedAbilities::OfLaboratory(const List<Ref<UserLabAbility>>& research) {
  List<Ref<DataCharacterAbility>> abilities;
  for (auto& line : research) {
    // Research at level 0 hasn't been started and gives nothing; null entries are passed over too.
    if (!line || line->Level == 0) continue;
    for (auto& ability : New<DataLabAbilityGroup>(line->Id)->GetAbilities(line->Level)) {
      if (ability) abilities.Add(ability);
    }
  }
  return abilities;
}

List<Ref<DataCharacterAbility>> GrantedAbilities::OfBoughtStatuses(const List<Ref<UserAscendStatusModel>>& statuses) {
  List<Ref<DataCharacterAbility>> abilities;
  for (auto& status : statuses) {
    // The null check on the status must come first, as the rest of the condition reads through it.
    if (status && status->Level() > 0 && status->Data()->Ability()) abilities.Add(status->Data()->Ability());
  }
  return abilities;
}

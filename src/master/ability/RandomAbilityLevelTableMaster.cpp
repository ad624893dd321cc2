/*
 * Selects the rows that decide when random abilities are offered, by kind and then by hero level
 * or count of ascensions.
 */
#include "master/ability/RandomAbilityLevelTableMaster.h"
#include "master/define/SkillEnums.h"

List<Ref<RandomAbilityLevelTableMaster>> RandomAbilityLevelTableMaster::GetList(E_RandomAbilityTableType type) {
  return By<&RandomAbilityLevelTableMaster::Group>(int32_t(type));
}

List<Ref<RandomAbilityLevelTableMaster>> RandomAbilityLevelTableMaster::GetList(int32_t level,
                                                                                E_RandomAbilityTableType type) {
  List<Ref<RandomAbilityLevelTableMaster>> open;
  for (auto& row : GetList(type)) {
    if (row->Level <= level) open.Add(row);
  }
  return open;
}

Ref<RandomAbilityLevelTableMaster> RandomAbilityLevelTableMaster::GetTutorial(int32_t ascendCount) {
  for (auto& row : GetList(E_RandomAbilityTableType::Tutorial)) {
    // The count must match exactly, unlike the level above: if the only row is for 2 ascensions, a
    // count of 3 finds none.
    if (row->Level == ascendCount) return row;
  }
  return nullptr;
}

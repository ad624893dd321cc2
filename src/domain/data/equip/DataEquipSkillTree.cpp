/*
 * Copies the row's five grade columns into a list, so that a grade is looked up by its place.
 */
#include "domain/data/equip/DataEquipSkillTree.h"

#include <algorithm>

#include "master/ability/EquipSkillTreeMaster.h"

DataEquipSkillTree::DataEquipSkillTree(Ref<EquipSkillTreeMaster> master) : _master(std::move(master)) {
  if (_master) _trees = {_master->Grade1, _master->Grade2, _master->Grade3, _master->Grade4, _master->Grade5};
}

DataEquipSkillTree::DataEquipSkillTree(const std::string& key) : DataEquipSkillTree(EquipSkillTreeMaster::Get(key)) {}

int32_t DataEquipSkillTree::GetSkillTable(int32_t grade) const {
  // With five tables, grade 7 reads place 4, just as grade 5 does.
  return _trees.empty() || grade < 1 ? 0 : _trees[std::min(grade, _trees.Count()) - 1];
}

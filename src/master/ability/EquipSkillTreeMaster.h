#pragma once
#include "framework/master/MasterBase.h"

/// Which tables of abilities an item draws from, by grade. Grades above 5 use the fifth.
struct EquipSkillTreeMaster : MasterBase<std::string, EquipSkillTreeMaster> {
  std::string Key;  ///< Tree name; `EquipMaster::EquipSkillTree` names it
  /// `EquipSkillTableMaster::GroupKey` of the pick table of grade step 1 to 5; 0: the step draws nothing
  int32_t Grade1 = 0, Grade2 = 0, Grade3 = 0, Grade4 = 0, Grade5 = 0;
  FIELDS(Key, Grade1, Grade2, Grade3, Grade4, Grade5)
};

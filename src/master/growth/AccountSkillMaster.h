#pragma once
#include "framework/master/MasterBase.h"

/// Bonuses for the whole account, in groups.
struct AccountSkillMaster : MasterBase<int32_t, AccountSkillMaster> {
  int32_t id = 0, GroupId = 0;
  std::string SkillType;        ///< `E_AccountSkill`.
  int32_t SkillValue = 0;       ///< For `EquipSkill` the `EquipSkillMaster` key.
  float DescPointMultiply = 0;  ///< Turns the value into what is shown.
  int32_t Param1 = 0;           ///< {1} of the description.
  int32_t Param2 = 0, Param3 = 0;
  FIELDS(id, GroupId, SkillType, SkillValue, DescPointMultiply, Param1, Param2, Param3)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Bonuses for the whole account, in groups.
struct AccountSkillMaster : MasterBase<int32_t, AccountSkillMaster> {
  int32_t id = 0;
  int32_t GroupId = 0;  ///< Group; a group's skills are its rows in file order
  /// Name of an E_AccountSkill: `Exp`, `Coin`, `Energy`, `AscendPoint`, `PatrolFast`, `PatrolBonus`, `RemoveAds` or
  /// `EquipSkill`
  std::string SkillType;
  /// Value of the bonus; for `EquipSkill` the `EquipSkillMaster` id of the ability granted, whose own description is
  /// then shown
  int32_t SkillValue = 0;
  float DescPointMultiply = 0;  ///< Factor for the shown value
  int32_t Param1 = 0;           ///< Second value of the description
  int32_t Param2 = 0;
  int32_t Param3 = 0;
  FIELDS(id, GroupId, SkillType, SkillValue, DescPointMultiply, Param1, Param2, Param3)
};

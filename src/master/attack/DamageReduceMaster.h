#pragma once
#include "framework/master/MasterBase.h"

/// How much less damage of some kind a character takes, in thousandths; all rows of a key count.
struct DamageReduceMaster : MasterBase<int32_t, DamageReduceMaster> {
  int32_t id = 0;
  std::string Key;               ///< By which skills and abilities name it.
  std::string SkillType;         ///< `E_DamageReduceType`.
  int32_t Min = 0, Max = 0;      ///< The range of a rolled value.
  int32_t SkillValue = 0;        ///< The value without a roll.
  int32_t AddSkillByLevel = 0;   ///< For each level above 1.
  int32_t AddSkillByAwaken = 0;  ///< For each awakening above 1.
  FIELDS(id, Key, SkillType, Min, Max, SkillValue, AddSkillByLevel, AddSkillByAwaken)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};

#pragma once
#include "framework/master/MasterBase.h"

/// Bonuses to stats that an ability grants; one ability may have several rows.
struct StatusSkillMaster : MasterBase<int32_t, StatusSkillMaster> {
  int32_t id = 0;
  std::string SkillId;    ///< The group that an ability names.
  std::string SkillType;  ///< `E_StatusSkillType`
  std::string Apply;  ///< The value is "Percent": thousandths of the stat, "Ten": a tenth of that, "Default": a number.
  int32_t StartMin = 0, StartMax = 0;  ///< The range of a rolled value.
  int32_t SkillValue = 0;              ///< The value without a roll.
  int32_t AddSkillByLevel = 0;         ///< For each level above 1.
  int32_t AddSkillByAwaken = 0;        ///< For each awakening above 1.
  FIELDS(id, SkillId, SkillType, Apply, StartMin, StartMax, SkillValue, AddSkillByLevel, AddSkillByAwaken)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
  float GetSkillValueFloat(int32_t userValue) const;
};

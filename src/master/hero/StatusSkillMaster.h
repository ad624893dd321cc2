#pragma once
#include "framework/master/MasterBase.h"

/// Bonuses to stats that an ability grants; one ability may have several rows.
struct StatusSkillMaster : MasterBase<int32_t, StatusSkillMaster> {
  int32_t id = 0;
  /// Group: the `SkillId` of the ability whose bonuses these are; one ability may have several rows
  std::string SkillId;
  /// The stat: the name of an E_StatusSkillType, or a name that begins with one of the reader's known prefixes
  std::string SkillType;
  /// How the bonus applies: a member name of the status skill's apply kind; the reader's default kind when it does
  /// not parse
  std::string Apply;
  int32_t StartMin = 0;          ///< Lower end of the range that a roll from 1 to 1000 maps into
  int32_t StartMax = 0;          ///< Upper end of that range, reached at a roll of 1000
  int32_t SkillValue = 0;        ///< Value when there is no roll
  int32_t AddSkillByLevel = 0;   ///< Added for each level above 1
  int32_t AddSkillByAwaken = 0;  ///< Added for each awakening level above 1
  FIELDS(id, SkillId, SkillType, Apply, StartMin, StartMax, SkillValue, AddSkillByLevel, AddSkillByAwaken)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
  float GetSkillValueFloat(int32_t userValue) const;
};

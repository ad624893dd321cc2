/*
 * Works out a bonus by handing a row's roll range and unrolled value to `ProjectUtil` with the
 * roll.
 */
#include "master/hero/StatusSkillMaster.h"

#include "master/ProjectUtil.h"

int32_t StatusSkillMaster::GetSkillValue(int32_t userValue) const {
  return ProjectUtil::GetSkillValue(userValue, StartMin, StartMax, SkillValue);
}

float StatusSkillMaster::GetSkillValueFloat(int32_t userValue) const {
  return ProjectUtil::GetSkillValueFloat(userValue, StartMin, StartMax, SkillValue);
}

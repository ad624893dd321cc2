/*
 * Rolls a property's value from the row's own range; Param1 to Param3 take no part.
 */
#include "master/attack/MissilePropertyMaster.h"

#include "master/ProjectUtil.h"

int32_t MissilePropertyMaster::GetSkillValue(int32_t userValue) const {
  return ProjectUtil::GetSkillValue(userValue, StartMin, StartMax, SkillValue);
}

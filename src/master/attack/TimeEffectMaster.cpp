/*
 * Rolls from SkillValue only; neither SkillValueForBoss nor the growth by level enters here.
 */
#include "master/attack/TimeEffectMaster.h"

#include "master/ProjectUtil.h"

int32_t TimeEffectMaster::GetSkillValue(int32_t userValue) const {
  return ProjectUtil::GetSkillValue(userValue, StartMin, StartMax, SkillValue);
}

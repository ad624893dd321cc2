/*
 * Rolls a row's value between Min and Max; growth by level or awakening is not included.
 */
#include "master/attack/DamageReduceMaster.h"

#include "master/ProjectUtil.h"

int32_t DamageReduceMaster::GetSkillValue(int32_t userValue) const {
  return ProjectUtil::GetSkillValue(userValue, Min, Max, SkillValue);
}

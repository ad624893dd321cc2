/*
 * Turns a roll into a skill's value, within the row's own range.
 */
#include "master/hero/HeroSkillMaster.h"

#include "master/ProjectUtil.h"

int32_t HeroSkillMaster::GetSkillValue(int32_t userValue) const {
  return ProjectUtil::GetSkillValue(userValue, StartMin, StartMax, SkillValue);
}

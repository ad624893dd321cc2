/*
 * Rolls the bonus from the row alone, whatever the monster; level and awakening growth are not
 * included.
 */
#include "master/attack/MonsterDamageBonusMaster.h"

#include "master/ProjectUtil.h"

int32_t MonsterDamageBonusMaster::GetSkillValue(int32_t userValue) const {
  return ProjectUtil::GetSkillValue(userValue, StartMin, StartMax, SkillValue);
}

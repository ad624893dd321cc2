#pragma once
#include "framework/master/MasterBase.h"

/// More damage against some grade and kinds of monsters.
struct MonsterDamageBonusMaster : MasterBase<std::string, MonsterDamageBonusMaster> {
  int32_t id = 0;
  std::string SkillId;                 ///< By which skills and abilities name it.
  std::string MonsterGrade;            ///< `E_EnemyGrade`.
  int32_t StartMin = 0, StartMax = 0;  ///< The range of a rolled value.
  int32_t SkillValue = 0;              ///< The value without a roll.
  int32_t AddSkillByLevel = 0;         ///< For each level above 1.
  int32_t AddSkillByAwaken = 0;        ///< For each awakening above 1.
  std::string MonsterType1, MonsterType2, MonsterType3, MonsterType4, MonsterType5;  ///< `E_MonsterType`.
  FIELDS(id, SkillId, MonsterGrade, StartMin, StartMax, SkillValue, AddSkillByLevel, AddSkillByAwaken, MonsterType1,
         MonsterType2, MonsterType3, MonsterType4, MonsterType5)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};

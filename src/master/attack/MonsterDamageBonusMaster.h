#pragma once
#include "framework/master/MasterBase.h"

/// More damage against some grade and kinds of monsters.
struct MonsterDamageBonusMaster : MasterBase<std::string, MonsterDamageBonusMaster> {
  int32_t id = 0;
  std::string SkillId;  ///< Bonus key, named by hero skills and missile properties
  /// "All", or the name of an E_EnemyGrade (`Normal`, `Boss`) of the enemies that the bonus applies to
  std::string MonsterGrade;
  int32_t StartMin = 0, StartMax = 0;  ///< Value range by roll
  int32_t SkillValue = 0;              ///< Value at roll 0
  int32_t AddSkillByLevel = 0;         ///< Value added per level above 1
  int32_t AddSkillByAwaken = 0;        ///< Value added per awakening level above 1
  /// Name of an E_MonsterType of the monster types that the bonus applies to
  std::string MonsterType1, MonsterType2, MonsterType3, MonsterType4, MonsterType5;
  FIELDS(id, SkillId, MonsterGrade, StartMin, StartMax, SkillValue, AddSkillByLevel, AddSkillByAwaken, MonsterType1,
         MonsterType2, MonsterType3, MonsterType4, MonsterType5)

  /// The value for a roll from 1 to 1000; 0 is no roll. See `ProjectUtil::GetSkillValue`.
  int32_t GetSkillValue(int32_t userValue) const;
};

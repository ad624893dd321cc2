#pragma once
#include "framework/master/MasterBase.h"

/// Special skills of enemies. What the values mean depends on the kind.
struct EnemySpecialSkillMaster : MasterBase<std::string, EnemySpecialSkillMaster> {
  int32_t id = 0;
  std::string Key;
  std::string SkillType;  ///< `E_EnemySpecialSkill`.
  std::string TargetId;   ///< An enemy, a missile script, a timed effect, an asset …
  int32_t CustomValue1 = 0, CustomValue2 = 0;
  float TimeValue = 0;       ///< Seconds.
  std::string ActiveEffect;  ///< Shown at the enemy when it happens.
  std::string TargetId2;
  std::string NameKey;  ///< Text key.
  FIELDS(id, Key, SkillType, TargetId, CustomValue1, CustomValue2, TimeValue, ActiveEffect, TargetId2, NameKey)
};

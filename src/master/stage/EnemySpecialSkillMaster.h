#pragma once
#include "framework/master/MasterBase.h"

/// Special skills of enemies. What the values mean depends on the kind.
struct EnemySpecialSkillMaster : MasterBase<std::string, EnemySpecialSkillMaster> {
  int32_t id = 0;
  /// By which enemies name it.
  std::string Key;
  std::string SkillType;  ///< `E_EnemySpecialSkill`.
  std::string TargetId;   ///< An enemy, a missile script, a timed effect, an asset …
  /// By the kind: a count, a chance or a share in thousandths, or milliseconds.
  int32_t CustomValue1 = 0, CustomValue2 = 0;
  float TimeValue = 0;       ///< Seconds.
  std::string ActiveEffect;  ///< Shown at the enemy when it happens.
  /// Of `RotationAround` the timed effect on whoever is touched.
  std::string TargetId2;
  std::string NameKey;  ///< Text key.
  FIELDS(id, Key, SkillType, TargetId, CustomValue1, CustomValue2, TimeValue, ActiveEffect, TargetId2, NameKey)
};

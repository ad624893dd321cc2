#pragma once
#include "framework/master/MasterBase.h"

/// Special skills of enemies. What the values mean depends on the kind.
struct EnemySpecialSkillMaster : MasterBase<std::string, EnemySpecialSkillMaster> {
  int32_t id = 0;
  std::string Key;           ///< Skill key. The behaviour tree's chain task looks up the key "ChainCharacterForAI"
  std::string SkillType;     ///< Name of an E_EnemySpecialSkill: which behaviour the skill has
  std::string TargetId;      ///< The record or asset that the skill uses (table below)
  int32_t CustomValue1 = 0;  ///< First value of the kind (table below)
  int32_t CustomValue2 = 0;  ///< Second value of the kind
  float TimeValue = 0;       ///< A time in seconds, as the kind uses it
  std::string ActiveEffect;  ///< Effect asset played at the enemy when the skill triggers
  std::string TargetId2;     ///< A second key, as the kind uses it
  std::string NameKey;       ///< Text key of the skill's name; empty gives an empty name
  FIELDS(id, Key, SkillType, TargetId, CustomValue1, CustomValue2, TimeValue, ActiveEffect, TargetId2, NameKey)
};

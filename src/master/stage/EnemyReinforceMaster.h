#pragma once
#include "framework/master/MasterBase.h"

/// Reinforcements: bigger, stronger, tinted enemies. One row of a group is drawn by weight for each enemy. Bonuses are
/// thousandths of the value at its level.
struct EnemyReinforceMaster : MasterBase<int32_t, EnemyReinforceMaster> {
  int32_t id = 0;
  std::string Key;  ///< The group.
  /// Its chance within the group; 0 is never drawn.
  int32_t ProbWeight = 0;
  std::string ColorType;  ///< "#RRGGBB" or `E_ReinforceColor`; empty for no tint.
  float Scale = 0;        ///< From 2 on it is a giant.
  int32_t AddLevel = 0;   ///< Before the bonuses below.
  /// Bonuses in thousandths, the last one against being held by hits.
  int32_t Hp = 0, Attack = 0, AttackSpeed = 0, MoveSpeed = 0, AddDamgeStopResist = 0;
  /// The same against being pushed.
  int32_t AddKnockbackResist = 0;
  std::string SpecialSkill1, SpecialSkill2, SpecialSkill3;  ///< `EnemySpecialSkillMaster` keys.
  FIELDS(id, Key, ProbWeight, ColorType, Scale, AddLevel, Hp, Attack, AttackSpeed, MoveSpeed, AddDamgeStopResist,
         AddKnockbackResist, SpecialSkill1, SpecialSkill2, SpecialSkill3)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Reinforcements: bigger, stronger, tinted enemies. One row of a group is drawn by weight for each enemy. Bonuses are
/// thousandths of the value at its level.
struct EnemyReinforceMaster : MasterBase<int32_t, EnemyReinforceMaster> {
  int32_t id = 0;
  /// Reinforcement group. A group is named by `WorldMaster::ReinforceId`, `StageWaveMaster::Reinforce`, an entry of
  /// `StageBattleMaster::SpMonR` or the raid table's reinforcement key; one row of the group is drawn by weight each
  /// time an enemy is reinforced
  std::string Key;
  int32_t ProbWeight = 0;  ///< Weight of the row within its group
  /// Tint of the reinforced enemy: empty for none; a text that contains "#" is an HTML colour; otherwise the name of
  /// an E_ReinforceColor
  std::string ColorType;
  float Scale = 0;                 ///< Factor on the enemy's scale; 2 or more makes the enemy a giant
  int32_t AddLevel = 0;            ///< Levels added to the enemy before the bonuses below
  int32_t Hp = 0;                  ///< Hit-point bonus in thousandths of the enemy's hit points
  int32_t Attack = 0;              ///< Attack bonus in thousandths
  int32_t AttackSpeed = 0;         ///< Attack-speed bonus in thousandths
  int32_t MoveSpeed = 0;           ///< Bonus move-speed rate in thousandths
  int32_t AddDamgeStopResist = 0;  ///< Added to the damage-stop resistance
  int32_t AddKnockbackResist = 0;  ///< Added to the knock-back resistance
  std::string SpecialSkill1, SpecialSkill2, SpecialSkill3;  ///< `EnemySpecialSkillMaster` keys added to the enemy
  FIELDS(id, Key, ProbWeight, ColorType, Scale, AddLevel, Hp, Attack, AttackSpeed, MoveSpeed, AddDamgeStopResist,
         AddKnockbackResist, SpecialSkill1, SpecialSkill2, SpecialSkill3)
};

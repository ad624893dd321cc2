#pragma once
#include "framework/master/MasterBase.h"

/// The enemies. Each Min/Max pair runs along a curve from level 1 to the level `EnemyPowMaxLevel`.
struct EnemyMaster : MasterBase<std::string, EnemyMaster> {
  int32_t id = 0;
  std::string Key;       ///< The enemy key; stage slots, summons, clones and configuration values name enemies by it
  std::string Prefab;    ///< Asset name of the enemy's model, under the folder "Monster/"
  std::string NameKey;   ///< Text key of the enemy's display name
  float Scale = 0;       ///< Model scale; a reinforcement multiplies it by its own `Scale`
  std::string MoveType;  ///< Name of an E_MoveType (walking, flying or fixed)
  std::string Grade;     ///< Name of an E_EnemyGrade; a boss takes the boss rates of its world
  std::string AI;        ///< Name of the enemy's behaviour tree, loaded from "BehaviourTree/" followed by the name
  /// Name of an E_MonsterType of the enemy's monster types; empty or unparsable entries add none
  std::string MonType1, MonType2, MonType3;
  /// `MissileScriptMaster` keys of the enemy's five attacks; an empty key or a script that is not valid gives no
  /// attack in that place. A giant reinforcement also looks up the key `Attack1` followed by "_Giant"
  std::string Attack1, Attack2, Attack3, Attack4, Attack5;
  /// `EnemySpecialSkillMaster` keys; empty keys and keys that name no row add nothing
  std::string SpecialSkill1, SpecialSkill2;
  std::string SummonKey;  ///< `EnemySummonMaster` key of the enemies that this enemy summons; empty for none
  int32_t DamgeStopResist = 0;
  int32_t KnockbackResist = 0;
  /// Shield points; an enemy whose shield comes out above 0 carries a regenerating shield
  int32_t ShieldHpMin = 0, ShieldHpMax = 0;
  int32_t ShieldRegenSpeedMin = 0, ShieldRegenSpeedMax = 0;  ///< Shield regeneration speed
  int32_t ShieldRegenWaitTime = 0;                           ///< Time in ms before the shield regenerates
  int64_t HpMin = 0, HpMax = 0;
  int32_t HpRecoveryMin = 0, HpRecoveryMax = 0;
  int32_t AttackMin = 0, AttackMax = 0;
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;
  int32_t Def = 0;  ///< Defence; in a world of type `Defence` it is also the number of drops that the enemy leaves
  int32_t Critical = 0;
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;
  /// Move speed, in hundredths, at which the movement animation plays at normal speed
  int32_t DefaultMoveSpeedForAnimation = 0;
  int32_t IgnoreShakeByDamage = 0;  ///< Not 0: the enemy does not shake when it is hit
  float RotationSpeed = 0;          ///< Turning speed when the enemy looks at its target
  int32_t IsVehicle = 0;            ///< 1: the enemy is a vehicle
  int32_t UseCustomCollider = 0;    ///< 1: the enemy uses its model's own collider
  /// For enemies that are neither bosses nor reinforced: 1: a flat shadow plane instead of a cast shadow; 2: a cast
  /// shadow; other values: a cast shadow unless the performance settings choose the plane. A value above 99 also sets
  /// the plane's size, in thousandths of the collider radius (otherwise `ShadowPlaneScaleDefault`, default 1)
  int32_t ShadowMode = 0;
  FIELDS(id, Key, Prefab, NameKey, Scale, MoveType, Grade, AI, MonType1, MonType2, MonType3, Attack1, Attack2, Attack3,
         Attack4, Attack5, SpecialSkill1, SpecialSkill2, SummonKey, DamgeStopResist, KnockbackResist, ShieldHpMin,
         ShieldHpMax, ShieldRegenSpeedMin, ShieldRegenSpeedMax, ShieldRegenWaitTime, HpMin, HpMax, HpRecoveryMin,
         HpRecoveryMax, AttackMin, AttackMax, AttackSpeedMin, AttackSpeedMax, Def, Critical, MoveSpeedMin, MoveSpeedMax,
         DefaultMoveSpeedForAnimation, IgnoreShakeByDamage, RotationSpeed, IsVehicle, UseCustomCollider, ShadowMode)
};

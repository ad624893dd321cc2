#pragma once
#include "framework/master/MasterBase.h"

/// The enemies. Each Min/Max pair runs along a curve from level 1 to the level `EnemyPowMaxLevel`.
struct EnemyMaster : MasterBase<std::string, EnemyMaster> {
  int32_t id = 0;
  /// By which stages and summoners name it.
  std::string Key;
  std::string Prefab;   ///< In "Monster/".
  std::string NameKey;  ///< Text key.
  /// Of its figure.
  float Scale = 0;
  std::string MoveType;                      ///< `E_MoveType`.
  std::string Grade;                         ///< `E_EnemyGrade`.
  std::string AI;                            ///< Behaviour tree.
  std::string MonType1, MonType2, MonType3;  ///< `E_MonsterType`.
  /// `MissileScriptMaster::Key`. Giants use the first with "_Giant" where that exists.
  std::string Attack1, Attack2, Attack3, Attack4, Attack5;
  std::string SpecialSkill1, SpecialSkill2;  ///< `EnemySpecialSkillMaster` keys.
  std::string SummonKey;                     ///< `EnemySummonMaster` key.
  int32_t DamgeStopResist = 0;               ///< Against being held by hits.
  /// Against being pushed, in thousandths.
  int32_t KnockbackResist = 0;
  int32_t ShieldHpMin = 0, ShieldHpMax = 0;  ///< Above 0 it has a shield that comes back.
  /// Points a second that come back to the shield.
  int32_t ShieldRegenSpeedMin = 0, ShieldRegenSpeedMax = 0;
  int32_t ShieldRegenWaitTime = 0;  ///< Milliseconds.
  /// Hit points.
  int64_t HpMin = 0, HpMax = 0;
  int32_t HpRecoveryMin = 0, HpRecoveryMax = 0;    ///< Hit points that come back by themselves.
  int32_t AttackMin = 0, AttackMax = 0;            ///< Its attack.
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;  ///< Hundredths of attacks a second.
  int32_t Def = 0;                                 ///< Counts in defence worlds only: how many coins it drops.
  int32_t Critical = 0;                            ///< Nothing asks for it: enemies have no critical hits.
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;      ///< Hundredths of a unit a second.
  int32_t DefaultMoveSpeedForAnimation = 0;        ///< The speed at which the running motion fits.
  int32_t IgnoreShakeByDamage = 0;                 ///< Not 0: hits don't shake it.
  float RotationSpeed = 0;                         ///< How fast it turns to its target.
  /// 1: moves only where it looks.
  int32_t IsVehicle = 0;
  int32_t UseCustomCollider = 0;  ///< Nothing reads it: the collider is always that of the figure.
  /// `E_ShadowMode`. Above 99 also the size of the flat shadow, in thousandths of the collider's radius.
  int32_t ShadowMode = 0;
  /// What a plain blow of a boss takes at least of the health of a hero that it meets for the first time, in
  /// thousandths.
  int32_t LeastBlow = 0;
  FIELDS(id, Key, Prefab, NameKey, Scale, MoveType, Grade, AI, MonType1, MonType2, MonType3, Attack1, Attack2, Attack3,
         Attack4, Attack5, SpecialSkill1, SpecialSkill2, SummonKey, DamgeStopResist, KnockbackResist, ShieldHpMin,
         ShieldHpMax, ShieldRegenSpeedMin, ShieldRegenSpeedMax, ShieldRegenWaitTime, HpMin, HpMax, HpRecoveryMin,
         HpRecoveryMax, AttackMin, AttackMax, AttackSpeedMin, AttackSpeedMax, Def, Critical, MoveSpeedMin, MoveSpeedMax,
         DefaultMoveSpeedForAnimation, IgnoreShakeByDamage, RotationSpeed, IsVehicle, UseCustomCollider, ShadowMode,
         LeastBlow)
};

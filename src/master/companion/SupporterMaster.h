#pragma once
#include "framework/master/MasterBase.h"

/// Summoned allies with hit points of their own. Each Min/Max pair runs in a straight line from level 1 to the level
/// `SupporterMaxForLevelDesign`.
struct SupporterMaster : MasterBase<int32_t, SupporterMaster> {
  int32_t id = 0, GroupKey = 0, Grade = 0;
  std::string Prefab;  ///< In "Pet/".
  float Scale = 0;
  std::string AI;                                  ///< Behaviour tree.
  std::string MoveType;                            ///< `E_MoveType`.
  std::string MissileScriptId;                     ///< `MissileScriptMaster::Key`.
  int32_t AttackMin = 0, AttackMax = 0;            ///< Thousandths of the owner's attack.
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;  ///< Hundredths of attacks a second.
  int32_t HpMin = 0, HpMax = 0;                    ///< Thousandths of the owner's hit points.
  float AttackCooltime = 0;                        ///< Seconds.
  int32_t CriticalMin = 0, CriticalMax = 0;        ///< Thousandths.
  int32_t CriticalDamageMin = 0, CriticalDamageMax = 0;
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;  ///< Hundredths of a unit a second.
  int32_t DefaultMoveSpeedForAnimation = 0;    ///< The speed at which the running motion fits.
  std::string SpecialMissileId;                ///< `MissileScriptMaster::Key`; empty for no special attack.
  int32_t SpecialCooltime = 0;                 ///< Milliseconds between two special attacks.
  int32_t HeroAbilityKey = 0;                  ///< `HeroAbilityMaster::GroupKey`.
  std::string Icon;
  std::string Color;                 ///< White where it is no colour.
  int32_t IsShow = 0;                ///< Nothing reads it.
  int32_t HeroAttackType = 0;        ///< 0: normal attacks, else skill attacks.
  int32_t SpecialStartCooltime = 0;  ///< Milliseconds before the first special attack.
  int32_t ReviveCooltime = 0;        ///< Seconds until it stands up again; 0 for never.
  int32_t RecoveryHpMin = 0, RecoveryHpMax = 0, BossHitRate = 0, ReinforceHitRate = 0;
  int32_t Thorns = 0;        ///< Share of damage taken that goes back to the attacker, in thousandths; 0 returns none.
  int32_t ThornsBoss = 0;    ///< Factor on it for bosses, in thousandths; 0 leaves it.
  int32_t ThornsPlayer = 0;  ///< Factor on it for heroes of players, in thousandths; 0 leaves it.
  FIELDS(id, GroupKey, Grade, Prefab, Scale, AI, MoveType, MissileScriptId, AttackMin, AttackMax, AttackSpeedMin,
         AttackSpeedMax, HpMin, HpMax, AttackCooltime, CriticalMin, CriticalMax, CriticalDamageMin, CriticalDamageMax,
         MoveSpeedMin, MoveSpeedMax, DefaultMoveSpeedForAnimation, SpecialMissileId, SpecialCooltime, HeroAbilityKey,
         Icon, Color, IsShow, HeroAttackType, SpecialStartCooltime, ReviveCooltime, RecoveryHpMin, RecoveryHpMax,
         BossHitRate, ReinforceHitRate, Thorns, ThornsBoss, ThornsPlayer)
};

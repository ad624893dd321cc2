#pragma once
#include "framework/master/MasterBase.h"

/// Summoned allies with hit points of their own. Each Min/Max pair runs in a straight line from level 1 to the level
/// `SupporterMaxForLevelDesign`.
struct SupporterMaster : MasterBase<int32_t, SupporterMaster> {
  int32_t id = 0;        ///< Supporter id; summon skills name it
  int32_t GroupKey = 0;  ///< Supporter group
  int32_t Grade = 0;
  std::string Prefab;           ///< Asset name of the model
  float Scale = 0;              ///< Size factor of the model
  std::string AI;               ///< Behaviour-tree asset name
  std::string MoveType;         ///< Name of an E_MoveType
  std::string MissileScriptId;  ///< Missile script of the normal attack
  int32_t AttackMin = 0, AttackMax = 0;
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;
  int32_t HpMin = 0, HpMax = 0;
  float AttackCooltime = 0;  ///< Seconds between two normal attacks
  int32_t CriticalMin = 0, CriticalMax = 0;
  int32_t CriticalDamageMin = 0, CriticalDamageMax = 0;
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;
  int32_t DefaultMoveSpeedForAnimation = 0;  ///< Reference move speed of the movement animation
  std::string SpecialMissileId;              ///< Missile script of the special attack
  int32_t SpecialCooltime = 0;               ///< Cool-down of the special attack in ms
  int32_t HeroAbilityKey = 0;                ///< `HeroAbilityMaster::GroupKey` of its level abilities
  std::string Icon;
  std::string Color;                 ///< Colour in HTML notation
  int32_t IsShow = 0;                ///< Listing flag
  int32_t HeroAttackType = 0;        ///< 0: normal attack type; otherwise skill attack type (shown as for pets)
  int32_t SpecialStartCooltime = 0;  ///< Ms before the first special attack
  /// Whole seconds of battle time after which a dead supporter revives; 0 or less: it does not revive
  int32_t ReviveCooltime = 0;
  int32_t RecoveryHpMin = 0, RecoveryHpMax = 0;
  int32_t BossHitRate = 0;
  int32_t ReinforceHitRate = 0;
  /// Share of the damage taken that the supporter returns to the attacker, in thousandths; below 1 (after adding the
  /// bonuses that the battle gives) nothing is returned
  int32_t Thorns = 0;
  /// Further factor in thousandths on returned damage when the attacker is an enemy of grade 1; 0 for none; the
  /// battle may raise it, never lower it
  int32_t ThornsBoss = 0;
  /// Factor in thousandths on returned damage when the attacker is a player hero; 0 means 1; the battle may raise it,
  /// never lower it
  int32_t ThornsPlayer = 0;
  FIELDS(id, GroupKey, Grade, Prefab, Scale, AI, MoveType, MissileScriptId, AttackMin, AttackMax, AttackSpeedMin,
         AttackSpeedMax, HpMin, HpMax, AttackCooltime, CriticalMin, CriticalMax, CriticalDamageMin, CriticalDamageMax,
         MoveSpeedMin, MoveSpeedMax, DefaultMoveSpeedForAnimation, SpecialMissileId, SpecialCooltime, HeroAbilityKey,
         Icon, Color, IsShow, HeroAttackType, SpecialStartCooltime, ReviveCooltime, RecoveryHpMin, RecoveryHpMax,
         BossHitRate, ReinforceHitRate, Thorns, ThornsBoss, ThornsPlayer)
};

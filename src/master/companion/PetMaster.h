#pragma once
#include "framework/master/MasterBase.h"

/// Pets, which follow a hero and attack beside it. Each Min/Max pair runs in a straight line from level 1 to the level
/// `PetMaxForLevelDesign`.
struct PetMaster : MasterBase<int32_t, PetMaster> {
  int32_t id = 0, GroupKey = 0, Grade = 0;
  std::string Prefab;  ///< In "Pet/".
  float Scale = 0;
  std::string AI;                        ///< Behaviour tree.
  std::string MoveType;                  ///< `E_MoveType`.
  std::string MissileScriptId;           ///< `MissileScriptMaster::Key`.
  int32_t AttackMin = 0, AttackMax = 0;  ///< Thousandths of the owner's attack.
  /// Thousandths: of the owner's weapon speed with `IsWeaponSpeed`, else of `PetAttackSpeedDefault`.
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;
  float AttackCooltime = 0;                  ///< Seconds.
  int32_t CriticalMin = 0, CriticalMax = 0;  ///< Thousandths.
  int32_t CriticalDamageMin = 0, CriticalDamageMax = 0;
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;  ///< Hundredths of a unit a second.
  int32_t DefaultMoveSpeedForAnimation = 0;    ///< The speed at which the running motion fits.
  int32_t BodyAttackRate = 0;                  ///< Damage by touch, in thousandths of the attack; 0 does none.
  int32_t BodyAttackIntervalTime = 0;          ///< Milliseconds between touches, at least 100.
  std::string SpecialMissileId;                ///< `MissileScriptMaster::Key`; empty for no special attack.
  int32_t SpecialCooltime = 0;                 ///< Milliseconds between two special attacks.
  int32_t HeroAbilityKey = 0;                  ///< `HeroAbilityMaster::GroupKey`.
  std::string Icon;
  std::string Color;                 ///< White where it is no colour.
  int32_t IsShow = 0;                ///< Nothing asks for it: all pets are listed.
  int32_t HeroAttackType = 0;        ///< 0: grows with its owner's attack, else with the skill attack.
  int32_t SpecialStartCooltime = 0;  ///< Milliseconds before the first special attack.
  int32_t IsWeaponSpeed = 0;         ///< 1: attacks as fast as its owner's weapon, else at `PetAttackSpeedDefault`.
  FIELDS(id, GroupKey, Grade, Prefab, Scale, AI, MoveType, MissileScriptId, AttackMin, AttackMax, AttackSpeedMin,
         AttackSpeedMax, AttackCooltime, CriticalMin, CriticalMax, CriticalDamageMin, CriticalDamageMax, MoveSpeedMin,
         MoveSpeedMax, DefaultMoveSpeedForAnimation, BodyAttackRate, BodyAttackIntervalTime, SpecialMissileId,
         SpecialCooltime, HeroAbilityKey, Icon, Color, IsShow, HeroAttackType, SpecialStartCooltime, IsWeaponSpeed)
};

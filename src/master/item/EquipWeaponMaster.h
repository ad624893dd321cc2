#pragma once
#include "framework/master/MasterBase.h"

/// What only weapons have; each has a row here and in `EquipMaster`, under the same id.
struct EquipWeaponMaster : MasterBase<int32_t, EquipWeaponMaster> {
  int32_t id = 0, Grade = 0;
  std::string WeaponType;  ///< `E_WeaponType`.
  std::string Name;
  std::string Animation;  ///< The set of motions that a hero uses with it.
  std::string Prefab;     ///< In "EquipWeapon/".
  /// `MissileScriptMaster::Key`, of the basic attacks; the last two are not used.
  std::string BaseSkill1, BaseSkill2, BaseSkill3, BaseSkill4, BaseSkill5;
  std::string DashSkill;       ///< `MissileScriptMaster::Key`.
  float DashCoolTime = 0;      ///< Seconds.
  int32_t SplashRate = 0;      ///< What a blow deals to others than its target, in thousandths.
  float AttackCooltime = 0;    ///< Nothing asks for it: heroes may always attack.
  float DamageStopTime = 0;    ///< Seconds that a hit holds its target.
  int32_t Knockback = 0;       ///< How hard its shots and blows push, before the `KnockbackRate` of each.
  int32_t AttackDistance = 0;  ///< Hundredths of a unit.
  int32_t AttackRate = 0;      ///< Nothing reads it.
  FIELDS(id, Grade, WeaponType, Name, Animation, Prefab, BaseSkill1, BaseSkill2, BaseSkill3, BaseSkill4, BaseSkill5,
         DashSkill, DashCoolTime, SplashRate, AttackCooltime, DamageStopTime, Knockback, AttackDistance, AttackRate)
};

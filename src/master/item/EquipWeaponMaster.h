#pragma once
#include "framework/master/MasterBase.h"

/// What only weapons have; each has a row here and in `EquipMaster`, under the same id.
struct EquipWeaponMaster : MasterBase<int32_t, EquipWeaponMaster> {
  int32_t id = 0;
  int32_t Grade = 0;
  std::string WeaponType;  ///< Name of an E_WeaponType
  std::string Name;
  std::string Animation;  ///< Animation set that the hero uses with the weapon
  std::string Prefab;     ///< Asset name of the weapon's model
  /// Missile scripts of the basic attack, each given the row's `Knockback`; empty for none
  std::string BaseSkill1, BaseSkill2, BaseSkill3;
  std::string BaseSkill4;
  std::string BaseSkill5;
  std::string DashSkill;  ///< Missile script of the dash, given the row's `Knockback`
  /// Dash cool-down in seconds; the hero's dash cool-down reduction (thousandths) lowers it by at most the fraction
  /// `LimitDashCooltimeReduce` (default 0.7)
  float DashCoolTime = 0;
  int32_t SplashRate = 0;  ///< The weapon's splash value, added to the hero's splash stat
  /// Attack cool-down of the hero with this weapon, in seconds; a hero that takes the weapon starts with it elapsed;
  /// 0 or less: no cool-down
  float AttackCooltime = 0;
  float DamageStopTime = 0;    ///< Hit-stop time that the weapon's hits carry
  int32_t Knockback = 0;       ///< Knock-back of the weapon's missiles
  int32_t AttackDistance = 0;  ///< Attack range in hundredths of a world unit
  int32_t AttackRate = 0;
  FIELDS(id, Grade, WeaponType, Name, Animation, Prefab, BaseSkill1, BaseSkill2, BaseSkill3, BaseSkill4, BaseSkill5,
         DashSkill, DashCoolTime, SplashRate, AttackCooltime, DamageStopTime, Knockback, AttackDistance, AttackRate)
};

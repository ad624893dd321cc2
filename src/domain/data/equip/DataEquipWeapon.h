#pragma once
#include "domain/data/equip/DataEquip.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "master/item/EquipWeaponMaster.h"

class DataMissileScript;

/// A weapon: equipment with a model, a set of motions and the scripts of its attacks.
class DataEquipWeapon : public DataEquip {
public:
  DataEquipWeapon(Ref<EquipWeaponMaster> weaponMaster, Ref<::EquipMaster> equipMaster, int32_t level, uint32_t uid,
                  int32_t addMaxLevel, int32_t overLevel, int32_t overGrade);

  const Ref<EquipWeaponMaster>& WeaponMaster() const { return _weaponMaster; }
  const Ref<::EquipMaster>& EquipMaster() const { return Master(); }
  E_WeaponType WeaponType() const { return _weaponType; }
  bool IsMeleeType() const { return IsMeleeTypeStatic(_weaponType); }
  static bool IsMeleeTypeStatic(E_WeaponType type) {
    return type == E_WeaponType::Sword || type == E_WeaponType::Hammer;
  }
  const std::string& Prefab() const { return _weaponMaster->Prefab; }
  const std::string& Animation() const { return _weaponMaster->Animation; }
  /// The child of a hero's weapon root under which the model hangs.
  std::string GetWeaponTransformName() const;
  int32_t Splash() const { return _weaponMaster->SplashRate; }
  /// A staff strikes with the stats of skills.
  E_HeroAttackType AttackType() const { return AtkSkill() > 0 ? E_HeroAttackType::Skill : E_HeroAttackType::Normal; }
  // Seconds.
  float DamageStopTime() const { return _weaponMaster->DamageStopTime; }
  float AttackCoolTime() const { return _weaponMaster->AttackCooltime; }

  const List<Ref<DataMissileScript>>& MissileBaseScripts() const { return _missileBaseScripts; }
  /// Never null, but not valid where the row names none.
  const Ref<DataMissileScript>& MissileDashScript() const { return _missileDashScript; }

private:
  Ref<EquipWeaponMaster> _weaponMaster;
  E_WeaponType _weaponType;
  List<Ref<DataMissileScript>> _missileBaseScripts;
  Ref<DataMissileScript> _missileDashScript;
};

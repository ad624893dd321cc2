#include "domain/data/equip/DataEquipWeapon.h"

#include "domain/data/attack/DataMissileScript.h"

DataEquipWeapon::DataEquipWeapon(Ref<EquipWeaponMaster> weaponMaster, Ref<::EquipMaster> equipMaster, int32_t level,
                                 uint32_t uid, int32_t addMaxLevel, int32_t overLevel, int32_t overGrade)
    : DataEquip(std::move(equipMaster), level, uid, addMaxLevel, overLevel, overGrade),
      _weaponMaster(std::move(weaponMaster)),
      _weaponType(ParseEnum<E_WeaponType>(_weaponMaster->WeaponType)),
      _missileDashScript(New<DataMissileScript>(_weaponMaster->DashSkill)) {
  const EquipWeaponMaster& row = *_weaponMaster;
  for (auto* id : {&row.BaseSkill1, &row.BaseSkill2, &row.BaseSkill3}) TryAddBaseSkill(*id, row.Knockback);
  _missileDashScript->SetKnockback(row.Knockback);
}

void DataEquipWeapon::TryAddBaseSkill(const std::string& id, int32_t knockback) {
  if (id.empty()) return;
  auto script = New<DataMissileScript>(id);
  script->SetKnockback(knockback);
  _missileBaseScripts.Add(script);
}

std::string DataEquipWeapon::GetWeaponTransformName() const {
  switch (_weaponType) {
    case E_WeaponType::Dagger: return "dagger";
    case E_WeaponType::Axe: return "axe";
    case E_WeaponType::Hammer: return "hammer";
    case E_WeaponType::Bow: return "bow";
    default: return "sword";
  }
}

/*
 * Adds to a piece of equipment what its weapon row says: the weapon type and the attack scripts,
 * made once in the constructor.
 */
#include "domain/data/equip/DataEquipWeapon.h"

#include "domain/data/attack/DataMissileScript.h"
#include "master/define/EquipEnums.h"

// The row must not be null. Members are set up in the order of the header, so `_weaponMaster` is
// filled before the type and the dash script read it.
DataEquipWeapon::DataEquipWeapon(Ref<EquipWeaponMaster> weaponMaster, Ref<::EquipMaster> equipMaster, int32_t level,
                                 uint32_t uid, int32_t addMaxLevel, int32_t overLevel, int32_t overGrade)
    : DataEquip(std::move(equipMaster), level, uid, addMaxLevel, overLevel, overGrade),
      _weaponMaster(std::move(weaponMaster)),
      _weaponType(ParseEnum<E_WeaponType>(_weaponMaster->WeaponType)),
      _missileDashScript(New<DataMissileScript>(_weaponMaster->DashSkill, _weaponMaster->Knockback)) {
  const EquipWeaponMaster& row = *_weaponMaster;
  for (auto* id : {&row.BaseSkill1, &row.BaseSkill2, &row.BaseSkill3}) {
    // Empty ids are skipped, so a script's place needn't match its column.
    if (!id->empty()) _missileBaseScripts.Add(New<DataMissileScript>(*id, row.Knockback));
  }
}

std::string DataEquipWeapon::GetWeaponTransformName() const {
  switch (_weaponType) {
    case E_WeaponType::Dagger: return "dagger";
    case E_WeaponType::Axe: return "axe";
    case E_WeaponType::Hammer: return "hammer";
    case E_WeaponType::Bow: return "bow";
    // Covers swords and all types not named above.
    default: return "sword";
  }
}

/*
 * Decides whether a damage reduction covers a hit and how strong it is. A group makes one
 * reduction from each row under a key, and the strength is fixed at that moment. For a hit, the
 * broad kinds are tested directly; otherwise the damage type is translated into a reduction kind
 * and compared.
 */
#include "domain/data/character/DataDamageReduce.h"

#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "master/attack/DamageReduceMaster.h"
#include "master/define/AttackEnums.h"

// Level and awakening gain separately, and the first of each adds nothing: 100 with steps of 10
// and 20, at level 3 and awakening 2, gives 100 + 20 + 20 = 140.
DataDamageReduce::DataDamageReduce(const Ref<DamageReduceMaster>& master, int32_t userValue, int32_t level,
                                   int32_t awakenLevel)
    : _key("#" + std::to_string(InstanceId())),
      _reduceType(ParseEnum<E_DamageReduceType>(master->SkillType)),
      _skillValue(master->GetSkillValue(userValue) + GainAtLevel(master->AddSkillByLevel, level) +
                  GainAtLevel(master->AddSkillByAwaken, awakenLevel)) {}

bool DataDamageReduce::IsActive(E_DamageType damageType, bool isMove) const {
  switch (_reduceType) {
    case E_DamageReduceType::All: return true;
    case E_DamageReduceType::Move: return isMove;
    case E_DamageReduceType::DotDamageAll:
      // Relies on the order of the enum: whatever lies between these two values counts as damage
      // over time.
      return damageType >= E_DamageType::DotDamage && damageType <= E_DamageType::DotDamage_Lightning;
    default: return _reduceType == ConvertType(damageType);
  }
}

bool DataDamageReduce::IsActive(std::span<const E_DamageType> damageTypes, bool isMove) const {
  // One matching type is enough. An empty list gives false, even for a reduction of kind `All`.
  return std::ranges::any_of(damageTypes, [&](E_DamageType type) { return IsActive(type, isMove); });
}

E_DamageReduceType DataDamageReduce::ConvertType(E_DamageType damageType) {
  using enum E_DamageReduceType;
  switch (damageType) {
    case E_DamageType::MeleeMissile: return MeleeMissile;
    case E_DamageType::Trap: return Trap;
    case E_DamageType::GroundTrap: return GroundTrap;
    case E_DamageType::DotDamage_Poison: return DotDamage_Poison;
    case E_DamageType::DotDamage_Fire: return DotDamage_Fire;
    case E_DamageType::DotDamage_Lightning: return DotDamage_Lightning;
    case E_DamageType::BodyAttack: return BodyAttack;
    case E_DamageType::Boss: return Boss;
    case E_DamageType::AttackNormal: return AttackNormal;
    case E_DamageType::AttackSkill: return AttackSkill;
    case E_DamageType::WeaponSword: return WeaponSword;
    case E_DamageType::WeaponBow: return WeaponAxe;  // each list lacks the other's kind
    case E_DamageType::WeaponHammer: return WeaponHammer;
    case E_DamageType::WeaponDagger: return WeaponDagger;
    // A damage type without a case of its own counts as a missile, so a newly added one is covered
    // by missile reductions until it is listed.
    default: return Missile;
  }
}

DataDamageReduceGroup::DataDamageReduceGroup(const std::string& key, int32_t userValue, int32_t level,
                                             int32_t awakenLevel) {
  for (const auto& row : DamageReduceMaster::By<&DamageReduceMaster::Key>(key)) {
    _datas.Add(New<DataDamageReduce>(row, userValue, level, awakenLevel));
  }
}

DataDamageReduceGroup::DataDamageReduceGroup(const std::string& key, const Ref<DataCharacterAbility>& ability)
    : DataDamageReduceGroup(key, ability->UserValue(), ability->Level(), ability->AwakenLevel()) {}

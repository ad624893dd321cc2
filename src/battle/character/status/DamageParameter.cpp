/*
 * Sets up an attack and keeps its values and kinds until the formula reads them. The constructor
 * gives the main kind; the hero setters and AddDamageType put further ones behind it. Copy
 * rebuilds an attack through the same constructor and setters, so a new field has to be carried
 * over there by hand. Changes act on the object in place, and all who share it see them.
 */
#include "battle/character/status/DamageParameter.h"

#include <algorithm>

#include "battle/character/GoCharacterBase.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"

namespace {
// Nothing comes back for a category without a kind of its own, such as DashSkill; the attack then
// gets only the general kind.
std::optional<E_DamageType> DamageTypeOf(E_ActiveSkillCategory category) {
  switch (category) {
    case E_ActiveSkillCategory::Normal: return E_DamageType::SkillNormal;
    case E_ActiveSkillCategory::Hold: return E_DamageType::SkillHold;
    case E_ActiveSkillCategory::Special: return E_DamageType::SkillSpecial;
    default: return std::nullopt;
  }
}

std::optional<E_DamageType> DamageTypeOf(E_WeaponType weapon) {
  switch (weapon) {
    case E_WeaponType::Sword: return E_DamageType::WeaponSword;
    case E_WeaponType::Dagger: return E_DamageType::WeaponDagger;
    case E_WeaponType::Axe: return E_DamageType::WeaponBow;  // which the reductions against axes answer to
    case E_WeaponType::Hammer: return E_DamageType::WeaponHammer;
    default: return std::nullopt;
  }
}
}  // namespace

// Starts with critical chances of 0, so unless they are raised later, only a condition's bonus can
// make a hit critical.
DamageParameter::DamageParameter(E_DamageType damageType, int64_t attack, Handle<Node> executor, float rate,
                                 DamageCalculateType type)
    : DamageParameter(damageType, attack, std::move(executor), 0, 0, 0, rate, type, 0) {}

DamageParameter::DamageParameter(E_DamageType damageType, int64_t attack, Handle<Node> executor, float damageStopTime,
                                 int32_t critical, float criticalRate, float damageRate, DamageCalculateType type,
                                 int32_t superCritical)
    : Critical(critical),
      SuperCritical(superCritical),
      CriticalDamageRate(criticalRate),
      AttackRate(damageRate),
      StopByDamageTime(damageStopTime),
      Executor(std::move(executor)),
      _attack(attack),
      _damageCalculateType(type),
      _damageTypes{damageType} {
  if (auto character = Executor ? Executor->Get<GoCharacterBase>() : nullptr) Dealer = character->Data();
}

Ref<DamageParameter> DamageParameter::Copy(float damageRate) const { return Copy(Executor, damageRate); }

Ref<DamageParameter> DamageParameter::Copy(Handle<Node> attacker, float damageRate) const {
  auto types = _damageTypes.Items();
  // The rates multiply: a copy at 0.5 of an attack with an AttackRate of 1.5 has 0.75.
  auto copy = New<DamageParameter>(types.front(), _attack, std::move(attacker), StopByDamageTime, Critical,
                                   CriticalDamageRate, AttackRate * damageRate, _damageCalculateType, SuperCritical);
  if (IsSplashReduce) copy->SetSplashSetting(TargetForSplashReduce, SplashRate);
  if (IsHeroAttackOnly) copy->SetHeroAttackType(HeroAttackType);
  // This adds the kinds that follow from the hero's values before the loop below adds the rest.
  // The set drops repeats, so the order behind the main kind may differ from the source's.
  if (IsHeroAttack) copy->SetHeroAttackType(HeroAttackType, HeroSkillCategory, HeroWeaponType);
  for (E_DamageType type : types.subspan(1)) copy->AddDamageType(type);
  copy->_monsterDamageBonusList = _monsterDamageBonusList;
  copy->MissileSkills = MissileSkills;
  // The constructor took the Dealer from the new attacker; the source's replaces it, so that a
  // part of a missile still hits in its owner's name.
  copy->Dealer = Dealer;
  return copy;
}

void DamageParameter::AddMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus) {
  if (_monsterDamageBonusList && _monsterDamageBonusList.Contains(bonus)) return;
  // The list may be shared with the caller and with copies, so the bonus goes into a fresh one and
  // reaches this attack alone.
  _monsterDamageBonusList =
      _monsterDamageBonusList ? _monsterDamageBonusList.Copy() : List<Ref<DataMonsterDamageBonus>>();
  _monsterDamageBonusList.Add(bonus);
}

int64_t DamageParameter::AttackWithDamageRate() const { return RoundEven64(AttackRate * float(_attack)); }

void DamageParameter::UpdateStatus(int64_t atk, int32_t critical, float criticalDamageRate, int32_t superCritical) {
  _attack = atk;
  Critical = critical;
  CriticalDamageRate = criticalDamageRate;
  SuperCritical = superCritical;
}

void DamageParameter::AddDamageType(E_DamageType type) {
  _damageTypes.Add(type);
  if (type == E_DamageType::WeaponAttack) _isHeroWeaponAttack = true;
}

void DamageParameter::MarkAsMeleeMissile() {
  if (_damageTypes.Contains(E_DamageType::MeleeMissile)) return;
  // With Missile as the main kind, the next one moves up: Missile, AttackSkill becomes
  // AttackSkill, MeleeMissile. One comes in for the one that goes, so the set never ends up empty,
  // and Copy needs a first kind.
  _damageTypes.Add(E_DamageType::MeleeMissile);
  _damageTypes.Remove(E_DamageType::Missile);
}

bool DamageParameter::IsNormalAttack() const { return HeroAttackType == E_HeroAttackType::Normal; }
bool DamageParameter::IsChargeAttack() const { return HeroSkillCategory == E_ActiveSkillCategory::DashSkill; }

bool DamageParameter::IsMissile() const {
  return _damageTypes.Contains(E_DamageType::Missile) || _damageTypes.Contains(E_DamageType::MeleeMissile);
}

void DamageParameter::SetHeroAttackType(E_HeroAttackType type) {
  HeroAttackType = type;
  IsHeroAttackOnly = true;
}

void DamageParameter::SetHeroAttackType(E_HeroAttackType type, E_ActiveSkillCategory category, E_WeaponType weapon) {
  HeroAttackType = type;
  HeroSkillCategory = category;
  HeroWeaponType = weapon;
  IsHeroAttack = true;

  // HeroAttackType must be stored by now, for IsNormalAttack reads it.
  if (IsNormalAttack()) _isHeroWeaponMelee = DataEquipWeapon::IsMeleeTypeStatic(weapon);
  AddDamageType(IsNormalAttack() ? E_DamageType::AttackNormal : E_DamageType::AttackSkill);
  // A normal attack with a sword gets AttackNormal and WeaponSword, a skill of category Hold gets
  // AttackSkill and SkillHold.
  if (auto detail = IsNormalAttack() ? DamageTypeOf(weapon) : DamageTypeOf(category)) AddDamageType(*detail);
}

void DamageParameter::SetSplashSetting(Handle<IDamageTarget> target, float splashRate) {
  TargetForSplashReduce = std::move(target);
  IsSplashReduce = true;
  SplashRate = splashRate;
}

void DamageParameter::SetReduceAttack(float rate) {
  // With a minimum of 0.2, a rate of 0.1 counts as 0.2, and so does 0.
  ReduceAttack = std::max(rate, GlobalConfigMaster::GetFloat(E_GlobalConfig::PenetraitReduceAttackMin));
}

#include "domain/rules/ability/StatusSkillManager.h"

#include <algorithm>

#include "domain/data/ability/DataStatusSkill.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"
#include "master/define/E_StatusSkillType.h"
#include "master/define/EquipEnums.h"
#include "master/hero/StatusSkillMaster.h"

namespace {
/// A kind that works like a plainer one, for heroes with a certain weapon.
struct WeaponBound {
  E_StatusSkillType Plain;
  E_WeaponType Weapon;
};

std::optional<WeaponBound> WeaponBoundOf(E_StatusSkillType type) {
  using enum E_StatusSkillType;
  using enum E_WeaponType;
  /// As the kind without the weapon's name, while the hero holds such a one.
  switch (type) {
    case AttackSword: return {{AttackNormal, Sword}};
    case AttackDagger: return {{AttackNormal, Dagger}};
    case AttackAxe: return {{AttackNormal, Axe}};
    case AttackBow: return {{AttackNormal, Bow}};
    case AttackHammer: return {{AttackNormal, Hammer}};
    case AttackSpeedSword: return {{AttackSpeed, Sword}};
    case AttackSpeedDagger: return {{AttackSpeed, Dagger}};
    case AttackSpeedAxe: return {{AttackSpeed, Axe}};
    case AttackSpeedBow: return {{AttackSpeed, Bow}};
    case AttackSpeedHammer: return {{AttackSpeed, Hammer}};
    case AttackSkillSword: return {{AttackSkill, Sword}};
    case AttackSkillDagger: return {{AttackSkill, Dagger}};
    case AttackSkillAxe: return {{AttackSkill, Axe}};
    case AttackSkillBow: return {{AttackSkill, Bow}};
    case AttackSkillHammer: return {{AttackSkill, Hammer}};
    default: return std::nullopt;
  }
}
}  // namespace

StatusSkillManager::StatusSkillManager(const Ref<DataCharacterHero>& parent, const StatusBase& base)
    : _parent(parent), _base(base) {}

void StatusSkillManager::ApplySkill(Ref<DataStatusSkill> status) {
  Add(*status);
  _statusSkills.push_back(std::move(status));
}

void StatusSkillManager::RemoveSkill(const Ref<DataStatusSkill>& status) {
  auto same = std::ranges::find(_statusSkills, status->Master()->id,
                                [](const Ref<DataStatusSkill>& skill) { return skill->Master()->id; });
  if (same != _statusSkills.end()) _statusSkills.erase(same);
  Update();
}

void StatusSkillManager::Update() {
  Reset();
  for (const auto& skill : _statusSkills) Add(*skill);
}

void StatusSkillManager::Reset() {
  _totals = {};
  _properties.clear();
}

StatusSkillManager::PropertySums& StatusSkillManager::EnsureSums(SkillPropertyId property) {
  if (property.Index() >= _properties.size()) _properties.resize(property.Index() + 1);
  return _properties[property.Index()];
}

bool StatusSkillManager::Holds(E_WeaponType weapon) const {
  return _parent && _parent->DataEquipWeapon()->WeaponType() == weapon;
}

void StatusSkillManager::Add(const DataStatusSkill& skill) {
  if (auto bound = WeaponBoundOf(skill.SkillType())) {
    if (Holds(bound->Weapon)) AddShare(skill, bound->Plain);
  } else if (!AddShare(skill, skill.SkillType())) {
    AddPure(skill);
  }
}

/// False for the kinds that take no share of a base.
bool StatusSkillManager::AddShare(const DataStatusSkill& skill, E_StatusSkillType type) {
  using enum E_StatusSkillType;
  switch (type) {
    /// Normal attack and skill attack.
    case Attack:
      _totals.AtkNormal += skill.GetSkillValue(_base.Atk);
      _totals.AtkSkill += skill.GetSkillValue(_base.AtkSkill);
      break;
    /// Both attacks, by a share of the hit points.
    case AttackUpByHp:
      _totals.AtkNormal += skill.GetSkillValue(_base.Hp);
      _totals.AtkSkill += skill.GetSkillValue(_base.Hp);
      break;
    /// Normal attack.
    case AttackNormal: _totals.AtkNormal += skill.GetSkillValue(_base.Atk); break;
    /// Skill attack.
    case AttackSkill: _totals.AtkSkill += skill.GetSkillValue(_base.AtkSkill); break;
    /// Hundredths of attacks a second.
    case AttackSpeed: _totals.AtkSpeed += skill.GetSkillValue(_base.AtkSpeed); break;
    /// Hundredths of a unit a second.
    case MoveSpeed: _totals.MoveSpeed += skill.GetSkillValue(_base.MoveSpeed); break;
    /// Hit points.
    case MaxHp: _totals.Hp += skill.GetSkillValue(_base.Hp); break;
    /// Hit points, by a share of the normal attack.
    case HpUpByAttack: _totals.Hp += skill.GetSkillValue(_base.Atk); break;
    /// Hit points that come back by themselves.
    case RecoveryHpUp: _totals.RecoveryHp += skill.GetSkillValue(_base.RecoveryHp); break;
    /// Mana.
    case MaxMana: _totals.Mana += skill.GetSkillValue(_base.Mana); break;
    /// Mana that comes back by itself.
    case RecoveryManaUp: _totals.RecoveryMana += skill.GetSkillValueFloat(_base.RecoveryMana); break;
    /// The speed of a dash.
    case DashSpeed: _totals.DashSpeed += skill.GetSkillValue(_base.DashSpeed); break;
    default: return false;
  }
  return true;
}

void StatusSkillManager::AddPure(const DataStatusSkill& skill) {
  using enum E_StatusSkillType;
  int32_t value = skill.GetPureSkillValue();
  auto add = [value](auto&... totals) { ((totals += value), ...); };
  switch (skill.SkillType()) {
    case Critical:
    /// Critical chance of normal attacks, in thousandths.
    case CriticalNormal: return add(_totals.CriticalNormal);
    case CriticalDamage:
    /// Critical damage of normal attacks, in thousandths.
    case CriticalDamageNormal: return add(_totals.CriticalDamageNormal);
    /// Critical chance of skills, in thousandths.
    case CriticalSkill: return add(_totals.CriticalSkill);
    /// Critical damage of skills, in thousandths.
    case CriticalDamageSkill: return add(_totals.CriticalDamageSkill);
    /// Chance that a critical normal attack is a super-critical one, in thousandths.
    case SuperCritical: return add(_totals.SuperCritical);
    /// Chance that a critical hit of a skill is a super-critical one, in thousandths.
    case SuperCriticalSkill: return add(_totals.SuperCriticalSkill);
    /// Chance to dodge a hit, in thousandths.
    case Evasion: return add(_totals.Evasion);
    /// Less damage taken, in thousandths.
    case DamageReduce: return add(_totals.DamageReduce);
    /// So many points less of each hit.
    case DamageReducePure: return add(_totals.DamageReducePure);
    /// More coins, in thousandths.
    case CoinAdd: return add(_totals.Coin);
    /// More experience, in thousandths.
    case ExpAdd: return add(_totals.Exp);
    /// What lies on the field is picked up from farther away, in thousandths.
    case ItemRange: return add(_totals.ItemRange);
    /// Enemies of the idle stage leave so many thousandths more of their coins.
    case CoinDrop: return add(_totals.CoinDrop);
    /// Enemies of boss stages leave so many thousandths more of their coins.
    case ExpDrop: return add(_totals.ExpDrop);
    /// Shorter cool-down of the dash, in thousandths.
    case DashCoolTime: return add(_totals.DashCoolTime);
    /// So many more dashes in a row.
    case DashCount: return add(_totals.DashCount);
    /// More damage by normal active skills, in thousandths.
    case SkillUpNormal: return add(_totals.SkillUpNormal);
    /// More damage by held skills, in thousandths.
    case SkillUpHold: return add(_totals.SkillUpHold);
    /// More damage by special skills, in thousandths.
    case SkillUpSpecial: return add(_totals.SkillUpSpecial);
    /// More damage by dash attacks, in thousandths.
    case SkillUpDash: return add(_totals.SkillUpDash);
    /// More damage by pets, in thousandths.
    case PetAttackUp: return add(_totals.PetAttackUp);
    /// More damage by the weapon, in thousandths.
    case AttackWeaponBonus: return add(_totals.AtkWeaponBonus);
    case Fire: return add(_totals.Fire);
    case Ice: return add(_totals.Ice);
    case Electric: return add(_totals.Electric);
    case Earth: return add(_totals.Earth);
    case AutoCast: return add(_totals.AutoCast);
    case PropertyDash: return add(_totals.PropertyDash);
    case PropertyActiveSkill: return add(_totals.PropertyActiveSkill);
    case PropertyAttack: return add(_totals.PropertyAttack);
    /// So many hit points, whatever `Apply` says.
    case HpPure: return add(_totals.Hp, _totals.HpPure);
    /// So many hit points that come back by themselves, whatever `Apply` says.
    case HpRecoveryPure: return add(_totals.RecoveryHp, _totals.HpRecoverPure);
    /// So much normal attack, whatever `Apply` says.
    case AttackPure: return add(_totals.AtkNormal, _totals.AtkNormalPure);
    /// So much skill attack, whatever `Apply` says.
    case AttackSkillPure: return add(_totals.AtkSkill, _totals.AtkSkillPure);
    /// So much mana, whatever `Apply` says.
    case ManaPure: return add(_totals.Mana, _totals.ManaPure);
    /// With the name of a property behind it: more power for skills that have it, in thousandths.
    case PropertyUp: return add(EnsureSums(skill.Property()).Up);
    /// With the name of a property behind it: shorter cool-downs of skills that have it, in thousandths.
    case PropertyCooltime: return add(EnsureSums(skill.Property()).Cooltime);
    /// With the name of a property behind it: cheaper casts of skills that have it, in thousandths.
    case PropertyMana: return add(EnsureSums(skill.Property()).Mana);
    /// Heals give more, in thousandths.
    case HealBonus: _totals.HpHealRate += DataCharacterExtension::ConvertIntToRate(value); return;
    /// Thousandths of a normal attack that hurt others than its target. Of several the highest counts.
    case Splash: _totals.Splash = std::max(_totals.Splash, value); return;
    default: return;
  }
}

std::string StatusSkillManager::ToString() const {
  const StatusTotals& t = _totals;
  return Format(
      "AtkNormal : {0}, AtkNormalPure : {1}, AtkSkill : {2}, AtkSkillPure : {3}, AtkSpeed : {4}, CriticalNormal : {5}, "
      "MoveSpeed : {6}, Hp : {7}, HpPure : {8}, RecoveryHp : {9}, HpRecoverPure : {10}, Mana : {11}, ManaPure : {12}, "
      "RecoveryMana : {13}, Coin : {14}, SkillUpNormal : {15} SkillUpHold : {16} SkillUpSpecial : {17} "
      "SkillUpDash : {18} PetAttackUp : {19}",
      t.AtkNormal, t.AtkNormalPure, t.AtkSkill, t.AtkSkillPure, t.AtkSpeed, t.CriticalNormal, t.MoveSpeed, t.Hp,
      t.HpPure, t.RecoveryHp, t.HpRecoverPure, t.Mana, t.ManaPure, t.RecoveryMana, t.Coin, t.SkillUpNormal,
      t.SkillUpHold, t.SkillUpSpecial, t.SkillUpDash, t.PetAttackUp);
}

/*
 * Works out the hero's current stats on request. The getters add up, as far as a stat has them,
 * the hero's own value, the share of worn equipment (_worn), that of ascension (_ascend) and the
 * totals of two status managers, one for each ability group. HeroAbilityBuilder::SumStatus assigns
 * both managers at its very end, so until a rebuild is done the getters read the bonuses of the
 * one before. The two Base functions leave the managers out, since the managers take their shares
 * from them.
 */
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/ability/StatusSkillManager.h"

// The pointer to a field of StatusTotals picks the stat, and the result has that field's type:
// &StatusTotals::Hp adds the Hp of both managers.
template <class T>
T DataCharacterHero::Bonus(T StatusTotals::* total) const {
  return _statusSkillForEquip->Totals().*total + _statusSkillForOther->Totals().*total;
}

int64_t DataCharacterHero::Hp() const { return _hp + _worn.Hp + _ascend.Hp + Bonus(&StatusTotals::Hp); }
int64_t DataCharacterHero::Atk() const { return _atk + _worn.Atk + _ascend.Atk + Bonus(&StatusTotals::AtkNormal); }

int64_t DataCharacterHero::AtkSkill() const {
  return _atkSkill + _worn.AtkSkill + _ascend.AtkSkill + Bonus(&StatusTotals::AtkSkill);
}

int32_t DataCharacterHero::AtkSpeed() const { return _atkSpeed + _worn.AtkSpeed + Bonus(&StatusTotals::AtkSpeed); }
int32_t DataCharacterHero::AtkWeaponBonus() const { return Bonus(&StatusTotals::AtkWeaponBonus); }

int32_t DataCharacterHero::Critical() const {
  return _critical + _worn.Critical + Bonus(&StatusTotals::CriticalNormal);
}

int32_t DataCharacterHero::CriticalDamage() const {
  return _criticalDamage + _ascend.CriticalDamage + Bonus(&StatusTotals::CriticalDamageNormal);
}

int32_t DataCharacterHero::CriticalSkill() const {
  return _criticalSkill + _worn.CriticalSkill + Bonus(&StatusTotals::CriticalSkill);
}

int32_t DataCharacterHero::CriticalDamageSkill() const {
  return _criticalDamageSkill + Bonus(&StatusTotals::CriticalDamageSkill);
}

int32_t DataCharacterHero::SuperCritical() const { return Bonus(&StatusTotals::SuperCritical); }
int32_t DataCharacterHero::SuperCriticalSkill() const { return Bonus(&StatusTotals::SuperCriticalSkill); }
int32_t DataCharacterHero::MoveSpeed() const { return BaseMoveSpeed() + Bonus(&StatusTotals::MoveSpeed); }
int32_t DataCharacterHero::Evasion() const { return Bonus(&StatusTotals::Evasion); }

int64_t DataCharacterHero::RecoveryHp() const {
  return _recoveryHp + _worn.RecoveryHp + _ascend.RecoveryHp + Bonus(&StatusTotals::RecoveryHp);
}

float DataCharacterHero::HealRate() const { return Bonus(&StatusTotals::HpHealRate); }
int32_t DataCharacterHero::Mana() const { return _mana + _worn.Mana + _ascend.Mana + Bonus(&StatusTotals::Mana); }

float DataCharacterHero::RecoveryMana() const {
  return _manaRecovery + float(_worn.ManaRecovery) + _statusSkillForEquip->Totals().RecoveryMana +
         _statusSkillForOther->Totals().RecoveryMana;
}

int32_t DataCharacterHero::DamageReduce() const { return _worn.DamageReduce + Bonus(&StatusTotals::DamageReduce); }
// Ascension status gets in by one way only: with AscendStatusApplyUpgrade at 1 through _ascend,
// with 0 through the managers, if AscendStatusSystem is on. Mana, Coin and Exp rest on the same
// rule.
int32_t DataCharacterHero::DamageCut() const { return _ascend.DamageCut + Bonus(&StatusTotals::DamageReducePure); }

int32_t DataCharacterHero::DashSpeed() const {
  // The bonus counts in thousandths of the hero's own dash speed, not as a flat amount: a speed of
  // 400 with a bonus of 250 gives 400 + 100 = 500. ExpDrop and CoinDrop work the same way.
  return _dashSpeed + PerMille(Bonus(&StatusTotals::DashSpeed), _dashSpeed);
}

int32_t DataCharacterHero::DashCount() const { return Bonus(&StatusTotals::DashCount); }
int32_t DataCharacterHero::DashCoolTimeReduce() const { return Bonus(&StatusTotals::DashCoolTime); }
// Reads the total of the equipment group alone and adds the weapon's own value, so _weapon must be
// set.
int32_t DataCharacterHero::Splash() const { return _statusSkillForEquip->Totals().Splash + _weapon->Splash(); }
int32_t DataCharacterHero::ExpDrop() const { return _expDrop + PerMille(Bonus(&StatusTotals::ExpDrop), _expDrop); }
int32_t DataCharacterHero::CoinDrop() const { return _coinDrop + PerMille(Bonus(&StatusTotals::CoinDrop), _coinDrop); }
int32_t DataCharacterHero::Coin() const { return _ascend.Coin + Bonus(&StatusTotals::Coin); }
int32_t DataCharacterHero::Exp() const { return _ascend.Exp + Bonus(&StatusTotals::Exp); }
int32_t DataCharacterHero::ItemRange() const { return Bonus(&StatusTotals::ItemRange); }
int32_t DataCharacterHero::SkillUpNormal() const { return Bonus(&StatusTotals::SkillUpNormal); }
int32_t DataCharacterHero::SkillUpHold() const { return Bonus(&StatusTotals::SkillUpHold); }
int32_t DataCharacterHero::SkillUpSpecial() const { return Bonus(&StatusTotals::SkillUpSpecial); }
int32_t DataCharacterHero::SkillUpDash() const { return Bonus(&StatusTotals::SkillUpDash); }
int32_t DataCharacterHero::PetAttackUp() const { return Bonus(&StatusTotals::PetAttackUp); }

int32_t DataCharacterHero::GetPropertyUp(SkillPropertyId property) const {
  // Property bonuses are looked up by id in each manager and are no fields of Totals, so Bonus
  // can't serve here.
  return _statusSkillForEquip->GetSkillPropertyUp(property) + _statusSkillForOther->GetSkillPropertyUp(property);
}

int32_t DataCharacterHero::GetPropertyCooltime(SkillPropertyId property) const {
  return _statusSkillForEquip->GetSkillPropertyCooltime(property) +
         _statusSkillForOther->GetSkillPropertyCooltime(property);
}

int32_t DataCharacterHero::GetPropertyMana(SkillPropertyId property) const {
  return _statusSkillForEquip->GetSkillPropertyMana(property) + _statusSkillForOther->GetSkillPropertyMana(property);
}

StatusBase DataCharacterHero::BaseWithEquipment() const {
  // Must not use the getters above: this is the base for new managers, and bonuses of the last
  // build would feed into the next and grow with each rebuild.
  return {.Hp = _hp + _worn.Hp,
          .Atk = _atk + _worn.Atk,
          .AtkSkill = _atkSkill + _worn.AtkSkill,
          .AtkSpeed = _atkSpeed + _worn.AtkSpeed,
          .Critical = _critical,
          .CriticalDamage = _criticalDamage,
          .RecoveryMana = _manaRecovery + float(_worn.ManaRecovery),
          .MoveSpeed = BaseMoveSpeed(),
          .RecoveryHp = _recoveryHp + _worn.RecoveryHp,
          .Mana = _mana + _worn.Mana,
          .DashSpeed = _dashSpeed};
}

StatusBase DataCharacterHero::BaseWithAscension() const {
  // SumStatus gives this base to the equipment group, whose shares therefore cover ascension too.
  // The other group starts from BaseWithEquipment, without it.
  StatusBase base = BaseWithEquipment();
  base.Hp += _ascend.Hp;
  base.Atk += _ascend.Atk;
  base.AtkSkill += _ascend.AtkSkill;
  base.CriticalDamage += _ascend.CriticalDamage;
  base.RecoveryHp += _ascend.RecoveryHp;
  return base;
}

/*
 * Works out a hero's battle stats from the hero data, the sums of battle bonuses and the
 * configured limits. The getters compute at each read, so the Apply methods only change sums. Both
 * attacks run through RaisedAttack, fed by a flat bonus and a gain that ConvertSpeed derives from
 * the current move speed; Atk and AtkSkill then mix in a share of each other. Init has to run
 * first, because the getters read _dataHero, and it also starts the recharge of mana and dashes.
 */
#include "battle/character/status/CharacterStatusHero.h"

#include <algorithm>

#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "engine/core/Format.h"
#include "engine/core/FrameLoop.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
int32_t WithinLimit(int32_t value, E_GlobalConfig key) {
  return value < 0 ? 0 : std::min(value, GlobalConfigMaster::GetInt(key));
}
}  // namespace

void CharacterStatusHero::Init(Ref<DataCharacter> dataCharacter, Handle<Object> parent) {
  CharacterStatus::Init(dataCharacter, parent);
  _dataHero = As<DataCharacterHero>(dataCharacter);
  ClearHeroBonuses();
  // ResetBonus leaves these conversions and property sums alone; only Init clears them.
  _convertAttackToSkill = _convertSkillToAttack = 0;
  _skillPropertyCooltimeReduce = _skillPropertyUp = _samePropertyUp = {};

  _currentMana = float(_dataHero->Mana());
  // MaxHp reads _dataHero, so the data must be assigned by now. The flag stays set here;
  // CheckRemainHpFlag clears it.
  _hp = _dataHero->FlagRemainHp() ? _dataHero->RemainHp() : MaxHp();
  _dashPenaltyRate =
      DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(E_GlobalConfig::DashCountPenaltyRate));
  _subjectAttackSpeed.Send(_dataHero->AtkSpeed());
  // Dashes share one pool of seconds, full at charge time times count: 3 seconds and 2 dashes give
  // 6. DashCoomTime reads _dashPenaltyRate, so that must be set before this line.
  _currentDashCooltime = DashCoomTime() * float(DashCount());

  _disposeUpdate = EveryFrame().Subscribe(parent.get(), [this] {
    if (IsDie()) return;
    // The recharges send events whose subscribers may release this status; the extra reference
    // keeps it alive until both are done.
    Ref<CharacterStatusHero> keep(this);
    RechargeMana(Time::Delta());
    RechargeDash(Time::Delta());
  });
}

void CharacterStatusHero::ResetBonus() {
  CharacterStatus::ResetBonus();
  ClearHeroBonuses();
}

void CharacterStatusHero::ClearHeroBonuses() {
  _atkWeaponBonusTimeEffect = _convertMoveToAttack = _convertMoveToSkill = _convertMoveToAtkSpeed = 0;
  _criticalDamageSkillTimeEffect = _dashCooltimeReduce = 0;
}

// The HP is told whether or not the flag was set. With the flag cleared, a later Init on the same
// data starts at MaxHp.
void CharacterStatusHero::CheckRemainHpFlag() {
  if (_dataHero->FlagRemainHp()) _hp = _dataHero->RemainHp();
  _dataHero->SetFlagRemainHp(false);
  TellHp();
}

std::string CharacterStatusHero::ToString() const {
  return Format(
      "MaxHp : {0}\nAtk : {1}\nAtkTag : {2}\nAtkSpeed : {3}\nCritical : {4}\nCriticalDamageRate : {5}\n"
      "CriticalDamageRateSkill : {6}\nMoveSpeed : {7}\nHealRate : {8}\n",
      MaxHp(), Atk(), AtkSkill(), AtkSpeed(), Critical(), CriticalDamageRate(), CriticalSkillDamageRate(), MoveSpeed(),
      BonusHealRate());
}

// ---- Attacks

int64_t CharacterStatusHero::Atk() const {
  // The share comes from GetAttackSkill, not AtkSkill: with both conversions set, the two would
  // otherwise call each other without end. Attacks of 1000 and 2000 with both conversions at 100
  // thousandths make Atk 1200 and AtkSkill 2100.
  return GetAttack() + (_convertSkillToAttack == 0 ? 0 : PerMille(_convertSkillToAttack, GetAttackSkill()));
}

int64_t CharacterStatusHero::AtkSkill() const {
  return GetAttackSkill() + (_convertAttackToSkill == 0 ? 0 : PerMille(_convertAttackToSkill, GetAttack()));
}

int64_t CharacterStatusHero::AtkDash() const {
  // AtkSkill already contains _finalAttackRate, so only the dash bonus is multiplied by it here.
  return AtkSkill() + RoundEven64(float(_atkDashTimeEffect) * _finalAttackRate);
}

int64_t CharacterStatusHero::GetAttack() const { return RaisedAttack(BaseAtk(), _atkTimeEffect + GetMoveToAttack()); }

int64_t CharacterStatusHero::GetAttackSkill() const {
  return RaisedAttack(BaseAtkSkill(), _atkSkillTimeEffect + GetMoveToSkill());
}

// The low-HP gain counts on the base alone, the final rate on everything. Base 1000, bonus 200, a
// low-HP gain of 0.25 and a final rate of 2 give (250 + 1200) * 2 = 2900.
int64_t CharacterStatusHero::RaisedAttack(int64_t base, int64_t bonus) const {
  return RoundEven64((GetHpUnderAttackUpRate() * float(base) + float(base + bonus)) * _finalAttackRate);
}

// Grows as HP falls: a rate of 0.5 gives nothing at full HP and 0.25 at half.
float CharacterStatusHero::GetHpUnderAttackUpRate() const {
  return _hpUnderAttackUpRate <= 0 ? 0 : _hpUnderAttackUpRate * (1 - GetHpInfo().Rate);
}

// Rewards the part of the speed above the natural one. Speed 5 against a natural 4 is 0.25 more;
// with a stat of 1000 and a conversion of 500 thousandths that makes 125. A slower hero gets 0,
// not a penalty.
int64_t CharacterStatusHero::ConvertSpeed(int32_t conversion, int64_t stat) const {
  float natural = DataCharacterExtension::GetMoveSpeedForIngame(_dataHero->BaseMoveSpeed());
  if (natural <= 0) return 0;
  return RoundEven64(std::max(0.0f, MoveSpeed() / natural - 1) * float(stat) * float(conversion) * 0.001f);
}

float CharacterStatusHero::AtkWeaponBonusRate() const {
  return DataCharacterExtension::ConvertIntToRate(_atkWeaponBonusTimeEffect + _dataHero->AtkWeaponBonus());
}

int32_t CharacterStatusHero::AtkSpeed() const {
  return WithinLimit(_atkSpeedTimeEffect + GetMoveToAttackSpeed() + BaseAtkSpeed(), E_GlobalConfig::LimitAttackSpeed);
}

int32_t CharacterStatusHero::Critical() const {
  return WithinLimit(_dataHero->Critical() + _criticalTimeEffect, E_GlobalConfig::LimitCritical);
}

int32_t CharacterStatusHero::CriticalSkill() const {
  return WithinLimit(_dataHero->CriticalSkill() + _criticalSkillEffect, E_GlobalConfig::LimitCriticalSkill);
}

int32_t CharacterStatusHero::SuperCritical() const {
  return WithinLimit(_dataHero->SuperCritical() + _superCriticalTimeEffect, E_GlobalConfig::LimitSuperCritical);
}

int32_t CharacterStatusHero::SuperCriticalSkill() const {
  return WithinLimit(_dataHero->SuperCriticalSkill() + _superCriticalSkillTimeEffect,
                     E_GlobalConfig::LimitSuperCritical);
}

// ---- Other stats

int64_t CharacterStatusHero::MaxHp() const {
  return RoundEven64(float(std::max<int64_t>(1, _dataHero->Hp())) * _finalHpRate);
}

// The system rate scales the bonus too, and ConvertSpeed sees the result, so a rate of 0 also ends
// the gains by speed.
float CharacterStatusHero::MoveSpeed() const {
  return (BaseMoveSpeed() + _moveSpeedTimeEffect) * _moveSpeedRateBySystem;
}

// The limit binds the data's share, and the battle's bonus comes on top: limit 300, data 400 and
// bonus 100 give 400.
int32_t CharacterStatusHero::Evasion() const {
  return _evasionTimeEffect + WithinLimit(_dataHero->Evasion(), E_GlobalConfig::LimitEvasion);
}

float CharacterStatusHero::DamageReduceRate() const {
  return LimitedReduction(_damageReduce + DataCharacterExtension::ConvertIntToRate(_dataHero->DamageReduce()));
}

float CharacterStatusHero::BonusHealRate() const { return _bonusHealRate + _dataHero->HealRate(); }
int32_t CharacterStatusHero::DamageReduceCut() const { return _dataHero->DamageCut(); }
int32_t CharacterStatusHero::Splash() const { return _dataHero->Splash() + _splashTimEffect; }

// ---- The data's own

int64_t CharacterStatusHero::BaseAtkSkill() const { return _dataHero->AtkSkill(); }
int32_t CharacterStatusHero::BaseMana() const { return _dataHero->Mana(); }
float CharacterStatusHero::BaseManaRecovery() const { return _dataHero->RecoveryMana(); }
int32_t CharacterStatusHero::PetAttackUp() const { return _dataHero->PetAttackUp(); }
int32_t CharacterStatusHero::ExpDrop() const { return _dataHero->ExpDrop(); }
int32_t CharacterStatusHero::CoinDrop() const { return _dataHero->CoinDrop(); }
float CharacterStatusHero::ItemRange() const {
  return DataCharacterExtension::ConvertIntToRate(_dataHero->ItemRange());
}

float CharacterStatusHero::DashSpeed() const {
  return DataCharacterExtension::GetMoveSpeedForIngame(_dataHero->DashSpeed());
}

int32_t CharacterStatusHero::BaseCritical() const {
  return WithinLimit(_dataHero->Critical(), E_GlobalConfig::LimitCritical);
}

int32_t CharacterStatusHero::BaseCriticalSkill() const {
  return WithinLimit(_dataHero->CriticalSkill(), E_GlobalConfig::LimitCriticalSkill);
}

float CharacterStatusHero::BaseCriticalDamageRate() const {
  return DataCharacterExtension::ConvertIntToRate(_dataHero->CriticalDamage());
}

float CharacterStatusHero::BaseCriticalSkillDamageRate() const {
  return DataCharacterExtension::ConvertIntToRate(_dataHero->CriticalDamageSkill());
}

// ---- Bonuses

void CharacterStatusHero::ApplyAttackUp(int64_t atk) {
  _atkTimeEffect += atk;
  _atkSkillTimeEffect += atk;
}

void CharacterStatusHero::ApplyAttackUp(E_HeroAttackType type, int64_t atk) {
  switch (type) {
    case E_HeroAttackType::Normal: _atkTimeEffect += atk; break;
    case E_HeroAttackType::Skill: _atkSkillTimeEffect += atk; break;
    case E_HeroAttackType::Dash: _atkDashTimeEffect += atk; break;
  }
  // Carries Atk() for each type; a skill bonus changes that value only where skill attack is
  // converted into attack.
  _subjectAttack.Send(Atk());
}

// The sum stops at 0 after each call, so the order matters: +100, -150, +150 ends at 150, not 100.
void CharacterStatusHero::ApplyAttackWeaponUp(int32_t amount) {
  _atkWeaponBonusTimeEffect = std::max(0, _atkWeaponBonusTimeEffect + amount);
}

void CharacterStatusHero::ApplyCriticialDamageSkill(float amount) {
  _criticalDamageSkillTimeEffect = std::max(0.0f, _criticalDamageSkillTimeEffect + amount);
}

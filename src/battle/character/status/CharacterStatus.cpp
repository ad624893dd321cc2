/*
 * Works out a character's live stats from its data, added bonuses and factors, and guards its hit
 * points. Stats are computed at each reading, so a changed bonus counts at once; only the two
 * speed rates are stored ready, within their limits. Hits pass through Damaged, where the
 * injection, endurance and the rescue can each prevent a death, while ordinary heals meet in
 * AddHp. Init has to come first, since the stats read the data it sets.
 */
#include "battle/character/status/CharacterStatus.h"

#include <algorithm>

#include "domain/data/character/DataCharacter.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
// With limits of 0.3 and 2, a rate of 0.1 becomes 0.3 and one of 2.5 becomes 2.
float LimitedSpeedRate(float rate, E_GlobalConfig minKey, E_GlobalConfig maxKey) {
  float min = GlobalConfigMaster::GetFloat(minKey);
  return rate < min ? min : std::min(rate, GlobalConfigMaster::GetFloat(maxKey));
}

/// The heaviest penalty leaves nothing of a heal; it never turns it into harm.
int64_t AfterPenalty(int64_t heal, int32_t penalty) {
  if (penalty <= 0) return heal;
  // A penalty of 300 leaves 140 of a heal of 200.
  return RoundEven64(std::max(0.0f, 1 - DataCharacterExtension::ConvertIntToRate(penalty)) * float(heal));
}
}  // namespace

void CharacterStatus::Init(Ref<DataCharacter> dataCharacter, Handle<Object> parent) {
  _data = std::move(dataCharacter);
  _parent = std::move(parent);
  _hp = _data->Hp();
  _moveSpeedRateBySystem = 1;
  // Puts the HP factor back to 1, so that the HP taken from the data above are also the full HP.
  ClearCommonBonuses();
}

void CharacterStatus::Update(Ref<DataCharacter> dataCharacter) {
  _data = std::move(dataCharacter);
  // HP are cut but not filled up: 80 HP become 60 under a new maximum of 60, and stay 80 under one
  // of 200.
  UpdateHp();
}

// Tells nobody, and doesn't cut HP that now exceed the maximum; UpdateHp does that.
void CharacterStatus::ResetBonus() {
  ClearCommonBonuses();
  _criticalDamageTimeEffect = 0;
}

void CharacterStatus::ClearCommonBonuses() {
  _bonusHealRate = _moveSpeedTimeEffect = _damageReduce = _damageIncrease = 0;
  _atkSpeedTimeEffect = _atkTimeEffect = _splashTimEffect = 0;
  _recoveryHpTimeEffect = _recoveryManaTimeEffect = _manaTimeEffect = 0;
  _superCriticalTimeEffect = _superCriticalSkillTimeEffect = 0;
  // Factors rest at 1 and not at 0, which would leave neither attack nor HP.
  _finalHpRate = _finalAttackRate = 1;
  _finalHealPenaltyRate = _finalRecoveryHpPenaltyRate = 0;
}

// ---- Stats

int64_t CharacterStatus::MaxHp() const { return RoundEven64(_finalHpRate * float(_data->Hp())); }
// The bonus is added before the factor: 100 and a bonus of 20 at 1.5 give 180.
int64_t CharacterStatus::Atk() const { return RoundEven64(_finalAttackRate * float(_data->Atk() + _atkTimeEffect)); }
int32_t CharacterStatus::Critical() const { return _data->Critical() + _criticalTimeEffect; }
int32_t CharacterStatus::Evasion() const { return _data->Evasion() + _evasionTimeEffect; }

int32_t CharacterStatus::AtkSpeed() const {
  return RoundEven(_cacheFinalAttackSpeed * float(_data->AtkSpeed() + _atkSpeedTimeEffect));
}

float CharacterStatus::CriticalDamageRate() const {
  // The data holds thousandths, the effect is a rate already: 1500 and 0.2 give 1.7.
  return DataCharacterExtension::ConvertIntToRate(_data->CriticalDamage()) + _criticalDamageTimeEffect;
}

float CharacterStatus::MoveSpeed() const {
  // Slowing effects may outweigh the base speed; the hero then stands still and doesn't move
  // backwards.
  return std::max(0.0f, (BaseMoveSpeed() + _moveSpeedTimeEffect) * _cacheFinalMoveSpeed);
}

int64_t CharacterStatus::RecoveryHp() const {
  return RoundEven64(_finalHpRecoveryRate * float(_data->RecoveryHp() + _recoveryHpTimeEffect));
}

float CharacterStatus::LimitedReduction(float rate) {
  return rate <= 0 ? 0 : std::min(rate, GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitDamageReduce));
}

int64_t CharacterStatus::BaseAtk() const { return _data->Atk(); }
int32_t CharacterStatus::BaseAtkSpeed() const { return _data->AtkSpeed(); }
int64_t CharacterStatus::BaseHp() const { return _data->Hp(); }
float CharacterStatus::BaseMoveSpeed() const {
  return DataCharacterExtension::GetMoveSpeedForIngame(_data->MoveSpeed());
}
int64_t CharacterStatus::BaseHpRecovery() const { return _data->RecoveryHp(); }

// ---- Hit points

CharacterStatus::HpParam CharacterStatus::GetHpInfo(int32_t damage) const {
  int64_t maxHp = MaxHp();
  return {maxHp == 0 ? 0 : float(_hp) / float(maxHp), _hp, maxHp, damage};
}

void CharacterStatus::UpdateHp() { SetHp(_hp); }

void CharacterStatus::SetHp(int64_t hp) {
  // Sets no lower bound and sends no death, even for 0; in this class only Damaged does that.
  _hp = std::min(hp, MaxHp());
  TellHp();
}

bool CharacterStatus::WouldDieOf(int64_t damage) const {
  const int64_t hp = _sharedHp ? _sharedHp() : _hp;
  // Exactly the remaining HP is enough to kill. Endurance counts only where the HP are its own.
  // The injection and the rescue aren't asked, so a hit may still end otherwise than foretold
  // here.
  return hp > 0 && damage >= hp && (_sharedHp || _endurance == 0);
}

void CharacterStatus::Damaged(int64_t damage) {
  if (IsDie()) return;
  Ref<CharacterStatus> keep(this);  // whoever hears of the hit may set the character up anew
  // A copy, since a shield that breaks removes itself.
  if (auto intercept = _damageInjectionFunc; intercept && intercept(damage)) return;

  _hp -= damage;
  if (IsDie()) {
    // Stands at 1 HP while the rescue runs, because AddHp refuses the dead. What the rescue heals
    // is kept, as only its refusal sets the HP to 0.
    _hp = 1;
    // Endurance comes before the rescue, which then isn't asked. With 30 HP, a hit of 50 leaves 1
    // under endurance, and 0 with neither.
    _isBeaten = _endurance > 0;
    if (!_isBeaten && !(_rescue && _rescue())) _hp = 0;
  }
  if (!IsDie()) return TellHp();

  // Listeners get the empty bar and the killing damage first, then the death.
  _subjectHp.Send({0, 0, MaxHp(), damage});
  _subjectDie.Send();
}

int64_t CharacterStatus::Heal(int64_t heal) {
  heal = AfterPenalty(heal, _finalHealPenaltyRate);
  AddHp(heal);
  return heal;
}

int64_t CharacterStatus::HealRecoveryHp() {
  // Regular recovery has a penalty of its own; the one on heals doesn't touch it.
  const int64_t heal = AfterPenalty(RecoveryHp(), _finalRecoveryHpPenaltyRate);
  AddHp(heal);
  return heal;
}

int64_t CharacterStatus::HealByRate(float rate) {
  const int64_t heal = RoundEven64(float(MaxHp()) * rate);
  // The bonus comes first and Heal then takes the penalty off the sum. For 1000 maximum HP, a rate
  // of 0.1, a bonus of 0.5 and a penalty of 200, 150 becomes 120.
  return Heal(heal + RoundEven64(BonusHealRate() * float(heal)));
}

void CharacterStatus::AddHp(int64_t heal) {
  if (IsDie() || IsBeaten()) return;
  // Takes the whole heal: the HP stay as they are and no notice is sent from here.
  if (auto intercept = _healInjectionFunc) return intercept(heal);
  _hp = std::min(_hp + heal, MaxHp());
  _subjectHeal.Send(heal);
  TellHp();
}

void CharacterStatus::Revive(float rate) {
  // Set directly, since AddHp would turn a dead character away.
  _hp = RoundEven64(float(MaxHp()) * rate);
  TellHp();
}

void CharacterStatus::Reinforce(float attack, float hp) {
  _finalAttackRate = attack;
  _finalHpRate = hp;
  // Must follow the new factor, which MaxHp reads.
  SetHp(MaxHp());
}

// ---- Bonuses

void CharacterStatus::ApplyAttackSpeedUp(int32_t amount) {
  _atkSpeedTimeEffect += amount;
  // Listeners get the resulting speed, not the amount added.
  _subjectAttackSpeed.Send(AtkSpeed());
}

void CharacterStatus::ApplyAttackUp(int64_t amount) {
  _atkTimeEffect += amount;
  if (Atk() < 0) _atkTimeEffect = 0;
  _subjectAttack.Send(Atk());
}

void CharacterStatus::ApplyCriticalUp(int32_t amount) {
  _criticalTimeEffect += amount;
  if (Critical() < 0) _criticalTimeEffect = 0;
}

void CharacterStatus::ApplySuperCriticalUp(int32_t amount) {
  _superCriticalTimeEffect += amount;
  if (SuperCritical() < 0) _superCriticalTimeEffect = 0;
}

void CharacterStatus::ApplySuperCriticalSkillUp(int32_t amount) {
  _superCriticalSkillTimeEffect += amount;
  if (SuperCriticalSkill() < 0) _superCriticalSkillTimeEffect = 0;
}

void CharacterStatus::ApplyCriticalDamageUp(float amount) {
  _criticalDamageTimeEffect = std::max(0.0f, _criticalDamageTimeEffect + amount);
}

void CharacterStatus::ApplyRecoveryHp(int64_t amount) {
  _recoveryHpTimeEffect += amount;
  _subjectRecoveryHpUp.Send(_recoveryHpTimeEffect);
}

void CharacterStatus::ApplyRecoveryMana(int32_t amount) {
  _recoveryManaTimeEffect += amount;
  _subjectRecoveryManaUp.Send(_recoveryManaTimeEffect);
}

void CharacterStatus::AddMoveSpeedRate(float amount) {
  // The plain sum is kept beside the limited rate, so that a negation restores it exactly. With a
  // maximum of 2, adding 1.5 to 1 gives a sum of 2.5 and a rate of 2; taking 1.5 away leads back
  // to 1.
  _moveSpeedRateBySystem += amount;
  _cacheFinalMoveSpeed = LimitedSpeedRate(_moveSpeedRateBySystem, E_GlobalConfig::LimitFinalMoveSpeedRateMin,
                                          E_GlobalConfig::LimitFinalMoveSpeedRateMax);
}

void CharacterStatus::ApplySpeedRate(float amount) {
  AddMoveSpeedRate(amount);
  // Attacking has its own sum and limits, so one amount may be cut for moving and count in full
  // here.
  _finalAttackSpeed += amount;
  _cacheFinalAttackSpeed = LimitedSpeedRate(_finalAttackSpeed, E_GlobalConfig::LimitFinalAttackSpeedRateMin,
                                            E_GlobalConfig::LimitFinalAttackSpeedRateMax);
}

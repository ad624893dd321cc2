/*
 * Prices a hero's skills and dashes and keeps the mana and dash time that pay for them. The Apply
 * methods gather reductions by skill, category or property; GetMana and GetCooltime add up those
 * by skill and category and cap them by the configuration. RechargeMana and RechargeDash refill
 * the stores for the time passed and send the progress. Dashes are one pool of seconds, from which
 * the missing charges are derived.
 */
#include <algorithm>
#include <cmath>

#include "battle/character/status/CharacterStatusHero.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
float MostManaSaved() { return GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitReduceManaRate); }
}  // namespace

// ---- Power

int32_t CharacterStatusHero::GetSkillUp(E_ActiveSkillCategory category) const {
  switch (category) {
    case E_ActiveSkillCategory::Normal: return _dataHero->SkillUpNormal();
    case E_ActiveSkillCategory::Hold: return _dataHero->SkillUpHold();
    case E_ActiveSkillCategory::Special: return _dataHero->SkillUpSpecial();
    case E_ActiveSkillCategory::DashSkill: return _dataHero->SkillUpDash();
    default: return 0;
  }
}

int32_t CharacterStatusHero::GetSkillPropertyUp(SkillPropertyId id) const {
  return _skillPropertyUp.Get(id) + GetSkillPropertyUpByStatus(id);
}

int32_t CharacterStatusHero::GetSkillPropertyUpByStatus(SkillPropertyId id) const {
  return _dataHero->GetPropertyUp(id);
}

void CharacterStatusHero::ApplySkillPropertyUp(SkillPropertyId id, int32_t rate) {
  if (id != SkillPropertyId()) _skillPropertyUp.Add(id, rate);
}

void CharacterStatusHero::ApplySamePropertyUp(SkillPropertyId id, int32_t rate) {
  if (id != SkillPropertyId()) _samePropertyUp.Add(id, rate);
}

void CharacterStatusHero::ApplyRandomSkillPowerUp(int32_t id, int32_t rate) {
  if (id != 0) _randomSkillPowerUp.Ensure(id) += rate;
}

// Grows the list up to the index on a first write, with zeros between; Get gives 0 beyond the end,
// so reading needs no entry.
void CharacterStatusHero::PropertySums::Add(SkillPropertyId id, int32_t amount) {
  if (id.Index() >= Sums.size()) Sums.resize(id.Index() + 1);
  Sums[id.Index()] += amount;
}

// ---- Mana

int32_t CharacterStatusHero::Mana() const { return ToInt32(std::floor(_currentMana)); }

float CharacterStatusHero::RecoveryMana() const {
  return (BaseManaRecovery() + float(_recoveryManaTimeEffect)) * _finalManaRecoveryRate;
}

// The reductions add up to a capped sum, then the category's rate multiplies the rest. With 0.1,
// 0.2 and 0.3 against a cap of 0.5, a skill of 40 mana costs 20, or 24 at a rate of 1.2.
float CharacterStatusHero::GetMana(const Ref<DataHeroActiveSkill>& skill) const {
  float reduction = _manaReduceBySkillCategory.Get(skill->Category()) + _manaReduceBySkillId.Get(skill->Id()) +
                    _manaReduceByBless.Get(skill->Id());
  return GetManaRate(skill) * ((1 - std::min(MostManaSaved(), reduction)) * float(skill->Mana()));
}

// Has its own floor from the same cap, so the two multiply: at a cap of 0.5, 40 mana can fall to
// 10.
float CharacterStatusHero::GetManaRate(const Ref<DataHeroActiveSkill>& skill) const {
  return std::max(1 + _manaRateBySkillCategory.Get(skill->Category()), 1 - MostManaSaved());
}

void CharacterStatusHero::UseMana(const Ref<DataHeroActiveSkill>& skill) {
  // The cost must be taken before the blessing goes, since GetMana counts it.
  SpendMana(GetMana(skill));
  ClearBlessSkill(skill);
}

// Does not ask whether the mana suffices: a price above it just empties the store. IsMana is the
// test to make first.
void CharacterStatusHero::SpendMana(float mana) { _currentMana = std::max(0.0f, _currentMana - mana); }

void CharacterStatusHero::HealMana(float rate) {
  auto max = float(MaxMana());
  _currentMana = std::min(max * rate + _currentMana, max);
  _subjectManaHeal.Send(rate);
}

void CharacterStatusHero::RechargeMana(float seconds) {
  auto max = float(MaxMana());
  _currentMana = std::min(_currentMana + seconds * RecoveryMana(), max);
  // The comparison also covers a maximum of 0, where the division would be 0 by 0.
  _subjectManaUpdate.Send(_currentMana == max ? 1 : _currentMana / max);
}

bool CharacterStatusHero::IsBlessSkill(const Ref<DataHeroActiveSkill>& skill) const {
  return _manaReduceByBless.Contains(skill->Id());
}

Ref<DataHeroActiveSkill> CharacterStatusHero::DrawUnblessed(const List<Ref<DataHeroActiveSkill>>& skills) const {
  auto open = skills.Where([this](auto& skill) { return !IsBlessSkill(skill); });
  // An empty list gives null too; the test has to come before the draw, which needs a candidate.
  return open.empty() ? nullptr : open[size_t(Random::Shared().Range(0, open.Count()))];
}

// Blessings on one skill add up, 0.2 and 0.3 to 0.5, and the next UseMana for it removes them
// together.
void CharacterStatusHero::SetBlessSkill(const Ref<DataHeroActiveSkill>& skill, float reduceMana) {
  _manaReduceByBless.Ensure(skill->Id()) += reduceMana;
}

void CharacterStatusHero::ClearBlessSkill(const Ref<DataHeroActiveSkill>& skill) {
  _manaReduceByBless.Remove(skill->Id());
}

void CharacterStatusHero::ApplyManaSkillRate(E_ActiveSkillCategory category, int32_t rate) {
  _manaRateBySkillCategory.Ensure(category) += DataCharacterExtension::ConvertIntToRate(rate);
}

void CharacterStatusHero::ApplyActiveSkillManaReduce(E_ActiveSkillCategory category, float rate) {
  _manaReduceBySkillCategory.Ensure(category) += rate;
}

// ---- Cool-downs

float CharacterStatusHero::GetCooltime(const Ref<DataHeroActiveSkill>& skill) const {
  return GetCooltime(skill->Category(), skill->Id(), skill->Cooltime());
}

float CharacterStatusHero::GetCooltime(E_ActiveSkillCategory category, int32_t id, float cooltime) const {
  // Reductions of 0.2 and 0.15 turn 10 seconds into 6.5, or into 7 under a cap of 0.3. A negative
  // sum lengthens the time.
  float reduction = _cooltimeReduceBySkillId.Get(id) + _cooltimeReduceBySkillCategory.Get(category);
  if (reduction == 0) return cooltime;
  return (1 - std::min(GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitReduceCooltimeRate), reduction)) * cooltime;
}

int32_t CharacterStatusHero::GetSkillPropertyCooltimeReduce(SkillPropertyId id) const {
  return _skillPropertyCooltimeReduce.Get(id) + GetSkillPropertyCooltimeByStatus(id);
}

int32_t CharacterStatusHero::GetSkillPropertyCooltimeByStatus(SkillPropertyId id) const {
  return _dataHero->GetPropertyCooltime(id);
}

void CharacterStatusHero::ApplyActiveSkillCooltimeReduce(E_ActiveSkillCategory category, float rate) {
  _cooltimeReduceBySkillCategory.Ensure(category) += rate;
}

void CharacterStatusHero::ApplyRandomSkillCooltimeReduce(int32_t id, int32_t rate) {
  if (id != 0) _randomSkillCooltimeReduce.Ensure(id) += rate;
}

// ---- Dash

int32_t CharacterStatusHero::DashCount() const {
  return GlobalConfigMaster::GetInt(E_GlobalConfig::BaseDashCount) + _dataHero->DashCount();
}

// More dashes make each charge slower, by a penalty rounded to whole seconds. A weapon time of 2,
// 3 dashes and a penalty rate of 0.5 give 2 + 2 * 2 * 0.5 = 4 seconds, or 3 after a reduction of
// 0.25.
float CharacterStatusHero::DashCoomTime() const {
  const float ofWeapon = _dataHero->DataEquipWeapon()->WeaponMaster()->DashCoolTime;
  auto penalty = float(RoundEven(ofWeapon * float(DashCount() - 1) * _dashPenaltyRate));
  float reduction = _dashCooltimeReduce + DataCharacterExtension::ConvertIntToRate(_dataHero->DashCoolTimeReduce());
  float limit = GlobalConfigMaster::GetFloat(E_GlobalConfig::LimitDashCooltimeReduce);
  return (ofWeapon + penalty) * (1 - std::min(limit, reduction));
}

// Leaves out the charge in progress. With 3 dashes of 3 seconds and 4 seconds gathered, (9 - 4) /
// 3 is 1.67, so 1 is missing: one is ready and one is under way.
int32_t CharacterStatusHero::MissingDashes() const {
  float charge = DashCoomTime();
  return ToInt32(std::floor((charge * float(DashCount()) - _currentDashCooltime) / charge));
}

void CharacterStatusHero::ReduceDashCooltime(float time) {
  // UseDash passes a negative time, which can take the pool below 0; anything above full stays
  // until RechargeDash cuts it.
  _currentDashCooltime += time;
  _subjectDashUpdate.Send(MissingDashes(), 0);
}

void CharacterStatusHero::RechargeDash(float seconds) {
  float charge = DashCoomTime(), full = charge * float(DashCount());
  _currentDashCooltime = std::min(_currentDashCooltime + seconds, full);
  // The minimum returns full itself, so the equality is exact. Without this case a full pool would
  // be sent with progress 0.
  if (_currentDashCooltime == full) return _subjectDashUpdate.Send(0, 1);
  const float charges = _currentDashCooltime / charge;  // below 0 where one was taken ahead of its time
  // Flooring keeps the progress right below 0: -1 second of a 3-second charge is -0.33, and taking
  // away -1 leaves 0.67.
  _subjectDashUpdate.Send(MissingDashes(), charges - std::floor(charges));
}

/*
 * Admits, combines, ages and removes the timed effects of one character. Apply filters a new
 * effect, then merges it into a matching one, replaces that one or adds it beside it. A late-frame
 * Update ages the list, and an effect that completes comes back through Remove, which undoes it.
 * Queries such as IsStun read bits that UpdateCacheValues rebuilds from the list, so a change to
 * the list has to be followed by that call.
 */
#include "battle/character/effects/TimeEffectManager.h"

#include <algorithm>

#include "base/scene/SimplePool.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Random.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TimeEffect.h"

TimeEffectManager::TimeEffectManager(Handle<GoCharacterBase> targetCharacter)
    : _targetCharacter(std::move(targetCharacter)) {}
TimeEffectManager::~TimeEffectManager() = default;

bool TimeEffectManager::IsCC(E_TimeEffect type) {
  return type == E_TimeEffect::Stun || type == E_TimeEffect::Freeze || type == E_TimeEffect::Snare;
}

bool TimeEffectManager::IsDebuff(const DataTimeEffect& data) {
  return data.EffectType() == E_TimeEffect::DotDamage ||
         (data.EffectType() == E_TimeEffect::MoveSpeed && data.SkillValue() < 0);
}

bool TimeEffectManager::IsDebuff(E_TimeEffect type) { return type == E_TimeEffect::DotDamage || IsCC(type); }

bool TimeEffectManager::IsFreeze() const { return Has(E_TimeEffect::Freeze); }
bool TimeEffectManager::IsStun() const { return Has(E_TimeEffect::Stun); }
bool TimeEffectManager::IsSnare() const { return Has(E_TimeEffect::Snare); }
bool TimeEffectManager::IsSilenceShootSE() const { return Has(E_TimeEffect::SilenceShootSE); }
bool TimeEffectManager::IsStatusImmune() const { return Has(E_TimeEffect::StatusImmune); }
bool TimeEffectManager::IsInvincibility() const {
  return Has(E_TimeEffect::Invincibility) || Has(E_TimeEffect::ShieldByHpRate);
}

void TimeEffectManager::Apply(const Ref<DataTimeEffect>& given) {
  Ref<TimeEffectManager> keep(this);
  auto data = given->Against(As<DataCharacterEnemy>(_targetCharacter->Data()));
  // The chance is rolled only for a bearer that isn't immune, and a refusal here returns before
  // CountCC, so it doesn't lengthen later pauses.
  if (_isStopped || IsImmune(*data) || !PassesChance(*data) || IsUsedTo(*data)) return;

  auto old = _currentEffects.Find([&](auto& effect) {
    return effect->Data()->EffectType() == data->EffectType() &&
           effect->Data()->Master()->SkillTypeParam == data->Master()->SkillTypeParam;
  });
  // A merged application ends here: it plays no start effect, gets no icon of its own and isn't
  // counted.
  if (old && old->Merge(data)) return;
  if (data->IsOverlap() && IsStackFull(*data)) return;
  bool replaces = old && !data->IsOverlap();
  // The old effect has to take back its stat change before the new one starts, because SpeedUp
  // settles its amount from the current speeds.
  if (replaces) Remove(old, true);

  auto effect = Create(*data);
  effect->_showCreateEffect = !replaces;
  effect->Initialize(this, data, _targetCharacter);
  _currentEffects.Add(effect);
  // Only now is the new effect in the list, so a visual that both use is found in use and stays
  // instead of being returned and made again.
  if (replaces) ReturnUnusedVisual(old->Data()->Master()->AttachEffect);
  effect->Apply();
  CountCC(*data);
  if (_showTimeEffectView) BattleManager::Instance()->TimeEffectView()->Add(_targetCharacter, data);
  effect->OnComplete().SubscribeOnce(this, [this, ended = Handle(effect)] { Remove(Ref(ended.get()), false); });
  // Completion during Apply came before the subscription above, so it is caught by the flag. If a
  // nested call has already removed the effect, Remove does nothing.
  if (effect->_flagComplete) Remove(effect, false);  // its start has killed the bearer
  UpdateCacheValues();
  if (!_disposeUpdate.IsActive())
    _disposeUpdate = EveryLateFrame().Subscribe(_targetCharacter.get(), [this] { Update(); });
}

bool TimeEffectManager::IsImmune(const DataTimeEffect& data) const {
  auto& bearer = *_targetCharacter;
  if (IsCC(data.EffectType())) return IsStatusImmune() || bearer.IgnoreCC() || bearer.IsInvincibility();
  if (data.EffectType() == E_TimeEffect::DotDamage)
    return IsStatusImmune() || bearer.Intake().IsIgnoreDotDamage(data.Master()->SkillTypeParam);
  // Damage over time has returned above, so this concerns slows alone.
  return IsDebuff(data) && bearer.IgnoreMoveSpeedDown();
}

bool TimeEffectManager::PassesChance(const DataTimeEffect& data) const {
  int32_t chance = data.GetProb(As<DataCharacterEnemy>(_targetCharacter->Data()));
  // A chance of 1000 or more is certain and takes no roll.
  return chance > 999 || Random::Shared().Chance(chance);
}

/// After the first few, each crowd control of a row asks for a longer pause before it.
bool TimeEffectManager::IsUsedTo(const DataTimeEffect& data) const {
  auto counter = _checkRegistCC && IsCC(data.EffectType()) ? _ccCountList.Find(data.Master()->id) : nullptr;
  if (!counter) return false;
  // Say the start count is 3, the maximum 5 and the time 2 seconds. A count of 5 gives 2 steps, so
  // less than 4 seconds since the last one is refused; a count of 9 gives 6 steps, capped to 5,
  // and asks for 10 seconds.
  int32_t steps = std::max(counter->Count - GlobalConfigMaster::GetInt(E_GlobalConfig::BossRegistCC_StartCount), 0);
  steps = std::min(steps, GlobalConfigMaster::GetInt(E_GlobalConfig::BossRegistCC_MaxCount));
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::BossRegistCC_Time) * float(steps) > counter->Cooltime;
}

void TimeEffectManager::CountCC(const DataTimeEffect& data) {
  if (!_checkRegistCC || !IsCC(data.EffectType())) return;
  auto& counter = _ccCountList.Ensure(data.Master()->id);
  counter.Cooltime = 0;
  // With a reset count of 10, the tenth one sets the count back to 0 and the pauses start over.
  if (++counter.Count >= GlobalConfigMaster::GetInt(E_GlobalConfig::BossRegistCC_ResetCount)) counter.Count = 0;
}

bool TimeEffectManager::IsStackFull(const DataTimeEffect& data) const {
  std::string key = data.GetKey();
  return std::ranges::count_if(_currentEffects.Items(),
                               [&](auto& effect) { return effect->Data()->GetKey() == key; }) >= data.MaxOverlap();
}

void TimeEffectManager::Remove(const Ref<TimeEffectBase>& effect, bool isOverwrite) {
  // An effect can be ended by several paths; leaving here when it is already gone keeps OnDestroy
  // from undoing it twice.
  if (!_currentEffects.Remove(effect)) return;
  effect->_flagComplete = true;
  // This has to precede OnDestroy: TimeEffectFreeze asks IsFreeze there, and would still see its
  // own bit and never thaw its bearer.
  UpdateCacheValues();
  effect->OnDestroy(isOverwrite);
  if (!isOverwrite) ReturnUnusedVisual(effect->Data()->Master()->AttachEffect);
  if (_showTimeEffectView) BattleManager::Instance()->TimeEffectView()->Remove(_targetCharacter, effect->Data());
}

bool TimeEffectManager::ShowsVisual(const std::string& name) const {
  return std::ranges::any_of(_currentEffects.Items(),
                             [&](auto& effect) { return effect->Data()->Master()->AttachEffect == name; });
}

void TimeEffectManager::ReturnUnusedVisual(const std::string& name) const {
  if (name.empty() || ShowsVisual(name)) return;
  BattleManager::Instance()->EffectPool()->Return(_targetCharacter->AttachEffectRoot()->Child(name));
}

void TimeEffectManager::Clear() {
  // The completion signal leads each of them to Remove, so this works after Stop as well.
  for (auto effect : _currentEffects) effect->ForceRelease();
  _ccCountList.Clear();
}

void TimeEffectManager::ClearDebuff() {
  for (auto effect : _currentEffects) {
    // This overload judges the data, so slows and damage over time end while stuns, freezes and
    // snares stay.
    if (IsDebuff(*effect->Data())) effect->ForceRelease();
  }
}

void TimeEffectManager::Stop() {
  _isStopped = true;
  _disposeUpdate.Dispose();
}

Ref<TimeEffectBase> TimeEffectManager::First(E_TimeEffect type) const {
  return _currentEffects.Find([type](auto& effect) { return effect->Data()->EffectType() == type; });
}

void TimeEffectManager::Update() {
  Ref<TimeEffectManager> keep(this);
  float seconds = BattleTime::GetDeltaTime(_targetCharacter->MyTeam());
  for (auto effect : _currentEffects) {
    // One effect's update may end another or stop the manager, so both flags are asked again
    // before each step.
    if (!effect->_flagComplete && !_isStopped) effect->OnUpdate();
  }
  for (auto& [id, counter] : _ccCountList) counter.Cooltime += seconds;
  // Counters age even when no effect is left, since the pauses are measured by them. Once one
  // exists, updates go on until Clear or Stop.
  if (_currentEffects.empty() && _ccCountList.empty()) _disposeUpdate.Dispose();
}

void TimeEffectManager::UpdateCacheValues() {
  // Rebuilt from nothing because several effects can share a bit. A kind with the value 5 sets bit
  // 5, which Has shifts down to read; values must stay below 64 here and below 32 for
  // _currentDotDamages.
  _types = _currentDotDamages = 0;
  for (auto& effect : _currentEffects.Items()) {
    _types |= uint64_t(1) << uint32_t(effect->Data()->EffectType());
    if (auto kind = effect->DotDamageType()) _currentDotDamages |= 1u << uint32_t(*kind);
  }
}

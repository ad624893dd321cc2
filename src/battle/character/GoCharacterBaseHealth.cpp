/*
 * Passes damage, healing and death on to the status and shows them by rim flashes, texts and the
 * hp bar. Contacts go to `_intake`, while `ForceDamage` reaches the status directly, between two
 * notifications. Death is a coroutine that announces itself, stops the character, plays the
 * animation and then cleans up; it gives up once the character is destroyed, begins another life
 * or rises. `_life` carries what these share, such as the flash countdown, the dying flag and the
 * count of rises.
 */
#include "base/device/OptionSaveData.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterTexts.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/DamageIntake.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/ICollisionAttacker.h"
#include "battle/character/effects/OverlapAttackManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/character/status/DamageTypeSet.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "domain/data/attack/ConditionPropertyUp.h"
#include "domain/data/character/DataCharacter.h"
#include "domain/data/character/DataDamageReduce.h"
#include "engine/scene/NodeTweens.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr float FlashSeconds = 0.2f, FallSeconds = 0.2f, LongestDeath = 3;
}  // namespace

void GoCharacterBase::CollisionActivate() {
  _collisionEventHandler->Activate();
  if (_hitboxForMissile) _hitboxForMissile->Activate();
}

void GoCharacterBase::CollisionDeActivate() {
  _collisionEventHandler->StopTimers();  // one that ran out would switch a corpse on again
  _collisionEventHandler->DeActivate();
  if (_hitboxForMissile) _hitboxForMissile->DeActivate();
}

void GoCharacterBase::ColliderTimer(float time) { _collisionEventHandler->ColliderOnOffTimer(time); }

/// Contacts of the step in which it died still arrive.
void GoCharacterBase::OnCollisionDamageEvent(ICollisionAttacker& attacker) {
  if (!IsDie()) _intake->TakeHit(attacker);
}

void GoCharacterBase::OnDamageProcess(ICollisionAttacker&, const DamageParameter& attack, const DamageResult& result) {
  if (IsInvincibility()) return;
  // Stored before `Damaged`, so that code which runs during that call already finds the types of
  // this hit.
  _lastDamageTypes = attack.DamageTypes();
  _characterStatus->Damaged(result.Damage);
  ++_damageCount;
  if (!OptionSaveData::Instance()->HideDamageFlash) Flash();
}

int64_t GoCharacterBase::DamageByManual(const Ref<DamageParameter>& damageParameter) {
  // The two local references keep the intake and the parameter alive until the call returns, even
  // if handling the hit releases their other owners.
  return Ref(_intake)->TakeManual(*Ref(damageParameter));
}

void GoCharacterBase::ForceDamage(int64_t damage, const DamageTypeSet& damageTypes, bool isCritical, bool isSkillDamage,
                                  Ref<DataCharacter> dealer) {
  DamageInfo hit{{damage, isCritical}, nullptr, isSkillDamage, damageTypes, this, std::move(dealer)};
  _subjectDamage.Send(hit);
  _lastDamageTypes = hit.DamageTypes;
  _characterStatus->Damaged(damage);
  // Losing health can lead to the character's destruction; then neither the flash nor the second
  // notification may follow.
  if (IsDestroyed()) return;
  if (GetNode().IsActive()) Flash();
  _subjectDamageAfter.Send(hit);
}

void GoCharacterBase::Flash() {
  if (_life.UntilNextFlash > 0 || !_life.IsRunning) return;
  // One countdown covers both the lit time and the pause. With a pause of 0.3 it starts at 0.5,
  // the rim goes dark at 0.3, and hits are ignored until it reaches 0.
  _life.UntilNextFlash = FlashSeconds + FlashPause();
  SetRimLight(true);
}

void GoCharacterBase::UpdateFlash() {
  if (_life.UntilNextFlash <= 0) return;
  // Comparing before and after the subtraction switches the rim off in the one frame that crosses
  // the threshold, even if a long frame jumps past 0 as well.
  const bool wasOn = _life.UntilNextFlash > FlashPause();
  _life.UntilNextFlash -= Time::Delta();
  if (wasOn && _life.UntilNextFlash <= FlashPause()) SetRimLight(false);
}

void GoCharacterBase::EndFlash() {
  _life.UntilNextFlash = 0;
  if (_look->IsRim()) SetRimLight(false);
}

float GoCharacterBase::GetDamageReduce(const DamageTypeSet& damageTypes) const {
  return _intake->Reduction(damageTypes, GlobalConfigMaster::GetInt(E_GlobalConfig::DamageReduceOnly1) != 0);
}

bool GoCharacterBase::CanOverlapAttack(const Node& executor) const {
  return BattleManager::Instance()->OverlapAttackManager()->CanOverlapAttack(executor.InstanceId(), *this);
}

std::optional<Vec3> GoCharacterBase::ControlHeroPosition() const {
  auto hero = BattleManager::PlayersHero();
  return hero ? std::optional(hero->Position()) : std::nullopt;
}

void GoCharacterBase::OnConditionJudged(const ConditionPropertyUp& condition, bool holds) {
  holds ? condition.Successed(*this) : condition.Failed(*this);
}

void GoCharacterBase::Heal(int64_t heal, bool isShowText) {
  // The text shows the amount that the status returns, which need not be the one asked for.
  const int64_t amount = _characterStatus->Heal(heal);
  if (isShowText) CharacterTexts::QueueHeal(*this, amount, 0.5f);
}

void GoCharacterBase::HealByRate(float rate) {
  auto& battle = BattleManager::Instance();
  if (battle->Phase() >= BattlePhase::Ending) return;
  CharacterTexts::QueueHeal(*this, _characterStatus->HealByRate(rate));
}

float GoCharacterBase::RecoveryHpTime() const {
  return GlobalConfigMaster::GetFloat(E_GlobalConfig::RecoveryHpTimePlayer);
}
void GoCharacterBase::ApplyRecveryHp() { _characterStatus->HealRecoveryHp(); }

void GoCharacterBase::Recover() {
  // Taking off one period instead of setting 0 keeps the overshoot: at 5.02 with a period of 5,
  // 0.02 remains. It happens even if the recovery is then skipped, so missed ones don't pile up.
  _life.SinceRecovery -= _recoveryPeriod;
  auto& battle = BattleManager::Instance();
  if ((battle && battle->Phase() >= BattlePhase::Ending) || IsDie() || _characterStatus->RecoveryHp() == 0) return;
  ApplyRecveryHp();
}

Task<> GoCharacterBase::DieAsync() {
  if (std::exchange(_life.IsDying, true)) co_return;
  // Both numbers are captured as the death begins. A rise has a count of its own, so a character
  // that rose and died again isn't taken for the one this coroutine was started for.
  auto isOver = [this, life = _lifeNumber, rises = _life.RiseCount] {
    return IsDestroyed() || life != _lifeNumber || rises != _life.RiseCount;
  };
  _subjectDieBefore.Send(this);
  // Subscribers may have revived or destroyed it during the notification, so this is checked after
  // each one and after the animation.
  if (isOver()) co_return;
  Stop();
  BreakMotion();
  HideHpBarByDie().Forget();
  if (OwnHeight() > 0) MoveLocalAxisTo(_characterRoot, 1, 0, FallSeconds);
  CollisionDeActivate();

  co_await DieAnimationAsync();
  if (isOver()) co_return;
  _life.IsDying = false;
  Clear();
  _subjectDie.Send(this);
  // One that can revive keeps running and keeps its subscriptions, as `Rise` doesn't set them up
  // again.
  if (isOver() || CanRevive()) co_return;
  _life.IsRunning = false;
  _disposeForInitialize.Dispose();
}

void GoCharacterBase::Rise(float hpRate) {
  // This makes a `DieAsync` that is still waiting give up at its next check. It then returns
  // without clearing `IsDying`, so that is done here, or the next death would be refused.
  ++_life.RiseCount;
  _life.IsDying = false;
  TakeOwnHeight();
  _characterAnimation->ReviveAsync().Forget();
  Stop();
  _characterStatus->Revive(hpRate);
  if (_hpBar) _hpBar->Reset();
  ShowHpBar();
}

Task<> GoCharacterBase::DieAnimationAsync() { return _characterAnimation->DieAsync(LongestDeath); }

Task<> GoCharacterBase::HideHpBarByDie() {
  if (!_hpBar) co_return;
  int32_t life = _lifeNumber;
  co_await _hpBar->DieAsync();
  // If it rose while the bar was fading, the bar is in use again and must stay.
  if (!IsDestroyed() && life == _lifeNumber && IsDie()) ReleaseHpBar();
}

/*
 * Picks whom a character attacks, starts its attacks with or without a motion, and keeps a heal
 * and a time effect in `_life` until they are executed. A forced target ends by comparing the
 * elapsed time of the life with a deadline, so no timer runs for it. A reservation is taken out of
 * `_life` before it acts, which keeps it from acting twice. Breaking a motion ends the lunge, the
 * hit objects and the shooter together.
 */
#include <algorithm>

#include "base/scene/SimplePool.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterFieldComponents.h"
#include "battle/character/DamageIntake.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/character/status/IDamageTarget.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/animation/NameHash.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

Handle<GoCharacterBase> GoCharacterBase::FindTarget() {
  // One config entry is read twice: as an integer, where exactly 1 turns the preference on, and as
  // a float, which is the value then passed on. With any other integer the search gets no value.
  bool bossFirst = GlobalConfigMaster::GetInt(E_GlobalConfig::TargetHpHigh) == 1;
  float bossLead = GlobalConfigMaster::GetFloat(E_GlobalConfig::TargetHpHigh);
  return BattleUtil::FindTarget(MyTeam(), Position(), bossFirst ? std::optional(bossLead) : std::nullopt);
}

void GoCharacterBase::ForceTargetByAI(const Handle<GoCharacterBase>& target, float targetTime) {
  _life.ForceTarget = _life.CurrentTargetForAI = target;
  // The deadline is absolute: with 12 seconds elapsed and a `targetTime` of 3, `IsForceTargeted`
  // can hold until `ElapsedTime` reaches 15.
  _life.ForceTargetTime = _life.ElapsedTime + targetTime;
  ResetLogic();
  ShowForceTargetEffect().Forget();
}

bool GoCharacterBase::IsForceTargeted() const {
  auto& target = _life.ForceTarget;
  return target && _life.ElapsedTime < _life.ForceTargetTime && !target->IsDie() && target->IsActive();
}

Task<> GoCharacterBase::ShowForceTargetEffect() {
  // The effect is awaited, and the character may be destroyed or begin another life meanwhile.
  // Comparing the number afterwards sends a late mark back to the pool instead of onto the wrong
  // life.
  int32_t life = _lifeNumber;
  auto pool = BattleManager::Instance()->EffectPool();
  auto mark = co_await CreateEffect("HCFX_Sign_Ex", E_CharacterPosition::Top);
  if (IsDestroyed() || life != _lifeNumber) co_return pool->Return(mark);
  // The new mark takes the old one's place even when it is null, so forcing a target again doesn't
  // leave two marks.
  pool->Return(std::exchange(_life.ForceTargetEffect, mark));
  if (!mark) co_return;
  mark->SetName("HCFX_Sign_Ex");
  mark->SetParent(_attachEffectRoot.get());
}

Task<> GoCharacterBase::AttackAsync(int32_t attackIndex, Handle<GoCharacterBase>) {
  if (IsDie() || IsCantControlState()) co_return;
  _shootDirection = GetNode().Forward();
  for (auto& animation : _extensionAnimations) animation->AttackAsync(attackIndex).Forget();
  co_await _characterAnimation->AttackAsync(attackIndex);
}

void GoCharacterBase::AttackWithoutMotion(int32_t skillIndex, E_CharacterPosition pos,
                                          const Handle<GoCharacterBase>& target) {
  if (IsDie() || IsCantControlState()) return;
  _shootDirection = target ? Normalize(target->Position() - Position()) : GetNode().Forward();
  ShootMissile(GetSkill(skillIndex), AtShootHeight(GetPosition(pos)), nullptr);
}

Vec3 GoCharacterBase::AtShootHeight(Vec3 position) {
  // Heights of 0 or less become 0.1, but a positive 0.05 stays as it is; the default shoot height
  // is the upper bound.
  position.y = position.y <= 0 ? 0.1f : std::min(position.y, BattleManager::DefalutShootPosUp.y);
  return position;
}

void GoCharacterBase::ApplyAttackSpeed(int32_t speed) {
  for (NameHash name : {"SkillSpeed1", "SkillSpeed2", "SkillSpeed3", "SkillSpeed4", "SkillSpeed5"}) {
    // The speed is a percentage: 150 sets 1.5 for all five skills.
    _characterAnimation->SetFloat(name, float(speed) / 100);
  }
}

void GoCharacterBase::ReserveTimeEffectByShootEvent(Handle<GoCharacterBase> target, std::string timeEffect) {
  _life.Effect = {std::move(target), std::move(timeEffect)};
}

bool GoCharacterBase::ExecuteReserveHeal() {
  auto heal = std::exchange(_life.Heal, {});
  if (heal && heal->Target && !heal->Target->IsDie()) heal->Target->HealByRate(heal->Value);
  // True means that a heal was reserved, even if its target was gone or dead and nothing was
  // healed.
  return heal.has_value();
}

bool GoCharacterBase::ExecuteReserveTimeEffect() {
  if (!_life.Effect || _life.Effect->Value.empty()) return false;
  auto [target, id] = *std::exchange(_life.Effect, {});
  if (target && !target->IsDie())
    target->ApplyTimeEffect(New<DataTimeEffect>(TimeEffectMaster::Get(id), 1, nullptr, 0));
  return true;
}

void GoCharacterBase::SetBodyDamage(bool enable, float damage, int32_t knockBackPower) {
  _motor->SetBodyDamage(enable, damage, knockBackPower);
}

Ref<DamageParameter> GoCharacterBase::DamageParam() const {
  return _motor && _motor->IsBodyDamage && !IsDie() ? _motor->BodyDamage : nullptr;
}

void GoCharacterBase::SwitchHitObjects(bool on) {
  // The hit objects share one damage parameter and this character's hash code, both set before
  // they are switched.
  auto attack = GetDamageParam(_life.AttackRateForAnimationEvent);
  for (auto& component : _characterComponents) {
    auto hitObjects = dynamic_cast<CharacterComponentCollisionAttacker*>(component.get());
    if (!hitObjects) continue;
    hitObjects->SetCollisionHash(HashCode(), DamageIntake::LongestPause);
    hitObjects->SetDamageParam(attack, 0);
    hitObjects->Set(on);
  }
}

void GoCharacterBase::BreakMotion() {
  _motor->EndLunge();
  SwitchHitObjects(false);
  _missileShooter->BreakOff();
}

/*
 * Sets up a trap's damage and decides by tag whom it hits, optionally switching its collider off
 * and on to hit again.
 */
#include "battle/stage/gimmicks/GoTrapGround.h"

#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/SceneNames.h"

void GoTrapGround::Initialize(int32_t damage, E_DamageType damageType) {
  _collider = Get<Collider>();
  _damageParam =
      New<DamageParameter>(damageType, damage, &GetNode(), 1.0f, DamageParameter::DamageCalculateType::PercentHp);
}

void GoTrapGround::Initialize(int32_t damage, float resetTime) {
  Initialize(damage, E_DamageType::GroundTrap);
  // Without a collider no time is set, which lets Update use the collider unchecked.
  if (_collider) _resetTime = resetTime;
}

void GoTrapGround::SetEnemyKill() {
  _damageParam->SetExtensionAttackByTeam(E_Team::Enemy, 1000);
  _killsEnemies = true;
}

bool GoTrapGround::IsTargetTag(std::string_view tag) const {
  return _damageParam && (tag == Const::TAG_Player || (_killsEnemies && tag == Const::TAG_Enemy));
}

void GoTrapGround::Update() {
  if (!_resetTime) return;
  // With a reset time of 1 and frames of 0.4, the collider goes off at 1.2 and on again in the
  // next update.
  bool rearms = (_sinceReset += Time::Delta()) > *_resetTime;
  if (rearms) _sinceReset = 0;
  _collider->SetEnabled(!rearms);
}

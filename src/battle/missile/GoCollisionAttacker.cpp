/*
 * Keeps the values of a touching attack and sends on two events: touches of targets, and hits that
 * are confirmed to it. It listens for touches only from the first call of OnHit on. A reset
 * switches the collider off until the end of the frame, so that contacts begin anew.
 */
#include "battle/missile/GoCollisionAttacker.h"

#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"

void GoCollisionAttacker::Initialize(Ref<DamageParameter> param, int32_t knockbackPower, TagTest isTargetTag) {
  _param = std::move(param);
  _knockbackPower = knockbackPower;
  _isTargetTagFunc = std::move(isTargetTag);
  // Replaces a collider set earlier, so SetCollider has to come after this.
  _collider = Get<::Collider>();
}

void GoCollisionAttacker::SetCollisionHash(int32_t hash, float ignoreTime) {
  _hash = hash;
  _ignoreTime = ignoreTime;
  _customHash = true;
}

void GoCollisionAttacker::ResetCollider() {
  if (_collider) StartRoutine(PauseCollider());
}

Routine GoCollisionAttacker::PauseCollider() {
  _isResetting = true;
  _collider->SetEnabled(false);
  co_await EndOfFrame();
  _collider->SetEnabled(true);
  _isResetting = false;
}

/// Hidden in the middle of a reset, it would come back harmless.
void GoCollisionAttacker::OnDisable() {
  if (std::exchange(_isResetting, false) && _collider) _collider->SetEnabled(true);
}

Observable<Collider&>& GoCollisionAttacker::OnHit() {
  // Later callers share the one subscription; a second would send each touch twice.
  if (!_touches.IsActive()) {
    _touches = GetNode().Ensure<CollisionEventHandler>()->OnEnterTrigger().Subscribe(this, [this](::Collider& other) {
      if (IsTargetTag(other.GetNode().Tag())) _subjectHit.Send(other);
    });
  }
  return _subjectHit;
}

void GoCollisionAttacker::OnHitConfirm(GoCharacterBase& character, int64_t damage) {
  _subjectHitConfirm.Send(&character, damage);
}

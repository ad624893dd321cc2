/*
 * Filters the contacts of a node's collider, publishes them as streams and reports attackers that
 * aim at the node's tag. Contacts are dropped by layer or while events are paused. The raw contact
 * goes out before its damage event, so subscribers may already have destroyed something when the
 * attacker is looked up.
 */
#include "battle/character/CollisionEventHandler.h"

#include "battle/character/ICollisionAttacker.h"
#include "engine/core/Waits.h"

const Handle<Collider>& CollisionEventHandler::GetCollider() {
  if (!_collider) _collider = Get<Collider>();
  return _collider;
}

// ---- Timers

void CollisionEventHandler::ColliderOnOffTimer(float seconds) {
  StopTimers();
  StartRoutine(PauseCollider(seconds));
}

void CollisionEventHandler::IgnoreEventOnOffTimer(float seconds) {
  // `StopTimers` ends the routine that would have switched the collider back on. The other timer
  // needs no such step, as it switches the collider off anew.
  if (_isOnOffTimer) Activate();  // nobody else would
  StopTimers();
  StartRoutine(PauseEvents(seconds));
}

void CollisionEventHandler::StopTimers() {
  // A stopped routine never reaches its last lines, so its flags are cleared here.
  _ignoreEvent = _isOnOffTimer = false;
  StopRoutines();
}

Routine CollisionEventHandler::PauseCollider(float seconds) {
  _isOnOffTimer = true;
  DeActivate();
  co_await Delay(seconds);
  Activate();
  _isOnOffTimer = false;
}

Routine CollisionEventHandler::PauseEvents(float seconds) {
  _ignoreEvent = true;
  co_await Delay(seconds);
  _ignoreEvent = false;
}

/// What goes back to its pool during a pause must not come out deaf.
void CollisionEventHandler::OnDisable() {
  if (_isOnOffTimer && GetCollider()) Activate();
  StopTimers();
}

// ---- Contacts

bool CollisionEventHandler::IsIgnored(const Collider& other) const {
  if (_ignoreEvent) return true;
  // Ignoring layer 3 sets the mask to 8, and 8 >> 3 & 1 is 1. The node of a destroyed collider
  // isn't read; such a contact passes this test.
  return _ignoreLayers != 0 && !other.IsDestroyed() && (_ignoreLayers >> other.GetNode().Layer() & 1);
}

void CollisionEventHandler::OnTriggerEnter(Collider& other) {
  if (IsIgnored(other)) return;
  _subjectTriggerEvent.Send(other);
  CollisionProcess(other);
}

void CollisionEventHandler::OnTriggerStay(Collider& other) {
  if (!IsIgnored(other)) _subjectStayEvent.Send(other);
}

void CollisionEventHandler::OnTriggerExit(Collider& other) {
  if (!IsIgnored(other)) _subjectExitEvent.Send(other);
}

void CollisionEventHandler::OnCollisionEnter(const Collision& collision) {
  if (!collision.Other || IsIgnored(*collision.Other)) return;
  _subjectCollisionEvent.Send(collision);
  // Asked again, because a subscriber may have destroyed the other side.
  if (collision.Other) CollisionProcess(*collision.Other);
}

void CollisionEventHandler::OnParticleHit(Node& effect) {
  // Particles skip `IsIgnored`, so neither a pause nor an ignored layer holds them back.
  Handle<ICollisionAttacker> attacker = effect.Get<ICollisionAttacker>();
  if (!attacker) return;
  if (auto collider = effect.Get<Collider>()) _subjectTriggerEvent.Send(*collider);
  if (attacker) CollisionProcess(dynamic_cast<Component&>(*attacker));
}

/// Those who heard of the contact may have destroyed either side.
void CollisionEventHandler::CollisionProcess(const Component& other) {
  if (IsDestroyed() || other.IsDestroyed() || !_subjectDamageEvent.HasSubscribers()) return;
  auto attacker = other.Get<ICollisionAttacker>();
  // Such an attacker comes through `Receive` instead; sending it here too would count the hit
  // twice.
  if (!attacker || attacker->DeliversItself()) return;
  if (attacker->IsTargetTag(GetNode().Tag())) _subjectDamageEvent.Send(*attacker);
}

void CollisionEventHandler::Receive(ICollisionAttacker& attacker, const Collider& collider) {
  if (IsActive() && !IsIgnored(collider)) _subjectDamageEvent.Send(attacker);
}

/*
 * Flies a rented missile straight ahead until a contact or the end of its time, then gives it back
 * to Props. Launch must come after the node has been placed and turned, since it activates it.
 */
#include "sample/battle/FlyingShot.h"

#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "sample/battle/Arena.h"
#include "sample/battle/Props.h"

void FlyingShot::Launch(Handle<Fighter> shooter, float strength) {
  _shooter = shooter;
  _strength = strength;
  // The missile is used again, so its time has to start afresh.
  _left = _seconds;
  GetNode().SetLayer(shooter->GetSide() == Side::Heroes ? "HeroMissile" : "MonsterMissile");
  GetNode().SetActive(true);
}

void FlyingShot::FixedUpdate() {
  GetNode().SetPosition(GetNode().Position() + GetNode().Forward() * (_speed * Time::Delta()));
  _left -= Time::Delta();
  if (_left <= 0) Props::Return(&GetNode());
}

void FlyingShot::OnTriggerEnter(Collider& other) {
  // One step can bring several contacts; after the first the node is back in the pool and must not
  // hit again.
  if (!_shooter || !GetNode().IsActive()) return;
  auto foe = other.Get<Fighter>();
  if (_radius > 0) {
    for (auto& victim : Arena::FoesNear(_shooter->GetSide(), GetNode().Position(), _radius)) {
      // Each victim gets a blow of its own, with its own luck.
      victim->Take(_shooter->MakeBlow(_strength));
    }
  } else if (foe) {
    foe->Take(_shooter->MakeBlow(_strength));
  }
  Burst();
}

void FlyingShot::Burst() {
  if (!_burstEffect.empty()) Props::Show(_burstEffect, GetNode().Position());
  Props::Return(&GetNode());
}

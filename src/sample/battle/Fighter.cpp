/*
 * Keeps a fighter's health and turns changes of it into events. Enabling fills the health and
 * enters the arena. A deadly blow switches the body off and leaves the arena, and Rise undoes
 * both. Other components react to the events and don't touch the health themselves.
 */
#include "sample/battle/Fighter.h"

#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/trees/TreeRunner.h"
#include "sample/battle/Arena.h"
#include "sample/battle/ClipRelay.h"
#include "sample/battle/FighterMotion.h"

Blow Fighter::MakeBlow(float strength) const {
  constexpr float criticalFactor = 2.5f;
  Random& luck = Random::Shared();
  Blow blow{.IsCritical = luck.Chance(_critical), .From = GetNode().Position()};
  // With a power of 100, strength 1 and a roll of 1.1, a plain blow does 110 and a critical one
  // 275.
  float factor = strength * luck.Range(0.85f, 1.15f) * (blow.IsCritical ? criticalFactor : 1);
  blow.Damage = RoundEven(float(_power) * factor);
  blow.Push = blow.IsCritical ? 7.0f : 2.5f;
  return blow;
}

float Fighter::GapTo(const Fighter& other) const {
  // Below zero when the two overlap: radii of 0.45 at a distance of 0.8 give -0.1.
  return DistanceXZ(GetNode().Position(), other.GetNode().Position()) - _radius - other._radius;
}

void Fighter::Take(const Blow& blow) {
  // Several blows may land at once; this lets a fighter fall only once per life.
  if (!IsAlive()) return;
  _health = std::max(0, _health - blow.Damage);
  // Sent for the deadly blow too, before the fall, while the body is still switched on.
  _subjectHurt.Send(blow);
  if (_health > 0) return;
  SwitchBody(false);
  Arena::Current().Leave(*this);
  _subjectFall.Send();
}

void Fighter::Heal(int32_t amount) {
  if (!IsAlive()) return;
  _health = std::min(_maxHealth, _health + amount);
  _subjectHeal.Send(amount);
}

void Fighter::Rise() {
  if (IsAlive()) return;
  _health = _maxHealth;
  SwitchBody(true);
  Arena::Current().Enter(*this);
  _subjectRise.Send();
}

void Fighter::Awake() {
  _figure = GetNode().GetBelow<Animator>();
  // The clips call the animator's node, so the relay has to sit there to reach the components
  // here.
  _figure->GetNode().Add<ClipRelay>();
}

void Fighter::OnEnable() {
  // A monster from the pool comes back through here, so nothing of its last life may remain.
  _health = _maxHealth;
  _foe = {};
  SwitchBody(true);
  Arena::Current().Enter(*this);
}

void Fighter::OnDisable() { Arena::Current().Leave(*this); }

/// Who has fallen neither thinks nor stands in anybody's way.
void Fighter::SwitchBody(bool on) {
  Get<TreeRunner>()->SetEnabled(on);
  Get<FighterMotion>()->SetEnabled(on);
  Get<Collider>()->SetEnabled(on);
}

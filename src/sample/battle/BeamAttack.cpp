/*
 * Turns to a point, shows a growing warning and then burns with a ray in ticks. Fire starts the
 * routine, and the area's trigger deals the blows. A fall stops the routine and hides everything.
 */
#include "sample/battle/BeamAttack.h"

#include "engine/core/Waits.h"
#include "engine/scene/NodeTweens.h"
#include "sample/battle/Arena.h"

void BeamAttack::Awake() {
  Hide();
  Get<Fighter>()->OnFall().Subscribe(this, [this] {
    StopRoutines();
    Hide();
  });
  _area->OnTriggerEnter().Subscribe(this, [this](Handle<Collider> other) {
    auto victim = other->Get<Fighter>();
    if (victim) victim->Take(Get<Fighter>()->MakeBlow(_strength));
  });
}

void BeamAttack::Fire(Vec3 at) {
  // Aims at the fighter's own height, so that the ray doesn't tilt.
  at.y = GetNode().Position().y;
  GetNode().LookAt(at);
  _isFiring = true;
  StartRoutine(Burn());
}

// With the defaults the figure moves after 0.44 seconds, the ray comes at 1.1 and burns for 5
// times 0.14, or 0.7 seconds.
Routine BeamAttack::Burn() {
  _warning->SetActive(true);
  _warning->SetLocalScale({1, 1, 0.01f});
  ScaleTo(_warning, Vec3(1), _warnSeconds);
  co_await Delay(_warnSeconds * 0.4f);
  Get<Fighter>()->Figure().SetTrigger("Special1");
  co_await Delay(_warnSeconds * 0.6f);

  _warning->SetActive(false);
  _ray->SetActive(true);
  for (int32_t i = 0; i < _ticks; ++i) {
    // Switched off and on, it meets everybody inside anew.
    _area->SetEnabled(false);
    _area->SetEnabled(true);
    co_await Delay(_tickSeconds);
  }
  Hide();
}

void BeamAttack::Hide() {
  _isFiring = false;
  _warning->SetActive(false);
  _ray->SetActive(false);
}

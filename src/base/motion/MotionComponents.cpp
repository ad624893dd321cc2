/*
 * Adjusts animators, trails and particle systems as their components awake or are enabled.
 */
#include "base/motion/MotionComponents.h"

#include "engine/core/Random.h"

void AnimatorSpeedRandomizer::Awake() {
  if (_animator) _animator->SetSpeed(Random::Shared().Range(RandomMin, RandomMax));
}

void TrailClearForDeactivate::Awake() {
  if (!_trail) _trail = Get<TrailRenderer>().get();
}

// Clears at each enabling, before the object is seen in its new place.
void TrailClearForDeactivate::OnEnable() {
  if (_trail) _trail->Clear();
}

void ParticleTimeCustomizer::Awake() {
  for (auto& system : _durations) {
    // A duration of 1.5 becomes 3 at the default rate. A system in both lists gets both changes.
    system->Duration *= TimeRate;
    system->Play();
  }
  for (auto& system : _startLifeTimes) {
    system->Lifetime = system->Lifetime * TimeRate;
    system->Play();
  }
}

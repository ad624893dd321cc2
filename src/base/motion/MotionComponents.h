#pragma once
#include "engine/animation/Animator.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/render/components/TrailRenderer.h"

/// Keeps many equal figures from moving in step.
class AnimatorSpeedRandomizer : public Component {
public:
  float RandomMin = 0.5f, RandomMax = 2;
  FIELDS(_animator, RandomMin, RandomMax)

protected:
  void Awake() override;

private:
  Maybe<Animator> _animator;
};

/// Keeps a pooled object from drawing a streak from where it was used last.
class TrailClearForDeactivate : public Component {
  Maybe<TrailRenderer> _trail;  // that of its node, unless set
  FIELDS(_trail)

protected:
  void Awake() override;
  void OnEnable() override;
};

/// Makes an effect last longer: the runs of some systems, and the particles of others.
class ParticleTimeCustomizer : public Component {
public:
  float TimeRate = 2;
  FIELDS(_durations, _startLifeTimes, TimeRate)

protected:
  void Awake() override;

private:
  std::vector<Handle<ParticleSystem>> _durations, _startLifeTimes;
};

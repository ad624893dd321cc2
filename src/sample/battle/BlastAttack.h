#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"

/// A spell that bursts where the foe stands.
class BlastAttack : public Component, public AnimationReceiver {
public:
  void Hit();
  CLIP_METHODS(Hit)

private:
  float _radius = 2.2f, _strength = 1.5f;
  std::string _effect;
  FIELDS(_radius, _strength, _effect)
};

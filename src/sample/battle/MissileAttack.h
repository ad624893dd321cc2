#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"

/// Sends a missile at the fighter's foe at the moment that its attack clips name.
class MissileAttack : public Component, public AnimationReceiver {
public:
  void Shoot();
  void Hit() { Shoot(); }
  void OnAttackEvent() { Shoot(); }
  CLIP_METHODS(Shoot, Hit, OnAttackEvent)

private:
  std::string _missile = "Sample/Battle/Arrow";
  float _strength = 1;
  float _height = 1.1f;  // at which it flies
  int32_t _count = 1;    // side by side …
  float _spread = 12;    // … with this angle between two of them
  FIELDS(_missile, _strength, _height, _count, _spread)
};

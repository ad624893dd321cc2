#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"

/// Hits what stands in front of the fighter at the moment that its attack clips name.
class BladeAttack : public Component, public AnimationReceiver {
public:
  void Hit();
  void OnAttackEvent() { Hit(); }
  CLIP_METHODS(Hit, OnAttackEvent)

private:
  float _reach = 2.1f;
  int32_t _victims = 2;  // at most, with one blow
  float _strength = 1;
  FIELDS(_reach, _victims, _strength)
};

#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"

/// Heals the friends who need it most when the spell is cast.
class HealingHands : public Component, public AnimationReceiver {
public:
  void Hit();
  CLIP_METHODS(Hit)

private:
  int32_t _amount = 400, _friends = 3;
  FIELDS(_amount, _friends)
};

#pragma once
#include "engine/scene/Component.h"

/// Shakes the picture when its node appears: a part of the heaviest effects.
class ShownJolt : public Component {
  float _strength = 2, _seconds = 0.35f;
  FIELDS(_strength, _seconds)

protected:
  void OnEnable() override;
};

#pragma once
#include "engine/scene/Component.h"

/// Stands in the middle of the heroes, for the camera to follow.
class SquadFocus : public Component {
  Handle<Node> _camp;
  float _leash = 3;         // never further from the camp than this, unless all are on their way
  Vec3 _offset{0, 0, 3};
  FIELDS(_camp, _leash, _offset)

protected:
  void Update() override;
};

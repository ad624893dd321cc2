#pragma once
#include "engine/scene/Component.h"

/// Stands in the middle of the heroes, for the camera to follow.
class SquadFocus : public Component {
  Handle<Node> _camp;
  Vec3 _offset{0, 0, 2.8f};  // what they fight is ahead of them
  FIELDS(_camp, _offset)

protected:
  void Update() override;
};

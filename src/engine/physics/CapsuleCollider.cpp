/*
 * Turns radius, height and axis into a world capsule, with the wider of the two cross scales for
 * the radius.
 */
#include "engine/physics/CapsuleCollider.h"

void CapsuleCollider::SetRadius(float radius) {
  if (radius == _radius) return;
  _radius = radius;
  MarkChanged();
}

void CapsuleCollider::SetHeight(float height) {
  if (height == _height) return;
  _height = height;
  MarkChanged();
}

void CapsuleCollider::SetAxis(CapsuleAxis axis) {
  _axis = axis;
  MarkChanged();
}

Shape CapsuleCollider::GetShape() const {
  int along = static_cast<int>(_axis);
  Vec3 scale = glm::abs(GetNode().WorldScale()), axis(0);
  float radius = _radius * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
  // Half the straight part: height 2 and radius 0.5 at scale 1 give 1 - 0.5 = 0.5. A height of 0.8
  // would give less than 0 and is held at 0.
  axis[along] = std::max(0.0f, _height * scale[along] / 2 - radius);
  return Shape::Capsule(GetNode().ToWorld(Center()), radius, Rotate(GetNode().Rotation(), axis));
}

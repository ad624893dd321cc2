/*
 * Builds a world sphere from the node's place and scale, and marks the collider when its radius
 * changes.
 */
#include "engine/physics/SphereCollider.h"

void SphereCollider::SetRadius(float radius) {
  if (radius == _radius) return;
  _radius = radius;
  MarkChanged();
}

Shape SphereCollider::GetShape() const {
  Vec3 scale = glm::abs(GetNode().WorldScale());
  return Shape::Sphere(GetNode().ToWorld(Center()), _radius * std::max({scale.x, scale.y, scale.z}));
}

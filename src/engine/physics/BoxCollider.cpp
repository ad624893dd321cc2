/*
 * Builds a world box from a size in node units; a mirrored scale still gives positive half
 * extents.
 */
#include "engine/physics/BoxCollider.h"

void BoxCollider::SetSize(Vec3 size) {
  if (size == _size) return;
  _size = size;
  MarkChanged();
}

Shape BoxCollider::GetShape() const {
  Vec3 half = glm::abs(_size * GetNode().WorldScale()) * 0.5f;
  return Shape::Box(GetNode().ToWorld(Center()), half, GetNode().Rotation());
}

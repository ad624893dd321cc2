/*
 * A box that turns with its node; the size counts full edges before the scale.
 */
#pragma once
#include "engine/physics/Collider.h"

class BoxCollider : public Collider {
public:
  Vec3 Size() const { return _size; }
  void SetSize(Vec3 size);
  Shape GetShape() const override;

private:
  Vec3 _size{1};
  FIELDS(_size)
};

#pragma once
#include "engine/physics/Collider.h"

/// Stays a sphere: of an uneven scale the largest axis counts.
class SphereCollider : public Collider {
public:
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  Shape GetShape() const override;

private:
  float _radius = 0.5f;
  FIELDS(_radius)
};

#pragma once
#include "engine/core/Enum.h"
#include "engine/physics/Collider.h"

ENUM(CapsuleAxis, X, Y, Z)

/// A cylinder with round ends along one of the node's axes. The height includes the ends; below twice the radius it is
/// a sphere.
class CapsuleCollider : public Collider {
public:
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  float Height() const { return _height; }
  void SetHeight(float height);
  CapsuleAxis Axis() const { return _axis; }
  void SetAxis(CapsuleAxis axis);
  Shape GetShape() const override;

private:
  float _radius = 0.5f, _height = 2;
  CapsuleAxis _axis = CapsuleAxis::Y;
  FIELDS(_radius, _height, _axis)
};

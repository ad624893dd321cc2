#pragma once
#include "engine/core/Vector.h"

/// A sphere, a capsule or a box somewhere in the world. A sphere is a capsule without a straight part, so that all
/// round shapes share one closed form.
struct Shape {
  Vec3 Center{0};
  float Radius = 0.5f;  ///< 0 for a box.
  Vec3 Half{0};         ///< Capsule: from the centre to one end of its straight part. Box: half of its size.
  bool IsBox = false;
  Quat Turn{1, 0, 0, 0};  ///< How a box is turned.

  static Shape Sphere(Vec3 center, float radius) { return {center, radius}; }
  static Shape Capsule(Vec3 center, float radius, Vec3 half) { return {center, radius, half}; }
  static Shape Box(Vec3 center, Vec3 half, Quat turn = Quat(1, 0, 0, 0)) { return {center, 0, half, true, turn}; }

  /// Half of the size of the upright box around the shape.
  Vec3 Extents() const;
  /// The point itself where it lies inside.
  Vec3 ClosestPoint(Vec3 point) const;
};

/// How far two shapes are apart; below 0 they overlap.
struct Gap {
  float Distance = 0;
  Vec3 Normal{0};  ///< The shortest way out for the first shape.
};

bool Overlaps(const Shape& a, const Shape& b);

/// The gap between two shapes; where two boxes are apart, only its sign is exact. `planar` asks for a way out over the
/// ground: the normal's length then tells how much of the gap lies in that plane, and is 0 for a shape that just stands
/// on the other.
Gap GapBetween(const Shape& a, const Shape& b, bool planar);

struct RayHit {
  float Distance = 0;
  Vec3 Normal{0};
};

/// Where a ray enters the shape; `direction` has length 1. A ray that starts inside or on the surface hits nothing.
bool CastRay(const Shape& shape, Vec3 origin, Vec3 direction, float length, RayHit& hit);

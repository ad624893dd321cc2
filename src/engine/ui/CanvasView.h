#pragma once
#include "engine/core/Vector.h"
#include "engine/ui/paint/Matrix2D.h"

/// Brings points of the world onto the screen, in pixels. As it stands it leaves x and y as they are and depth out.
struct CanvasView {
  Vec2 X{1, 0}, Y{0, 1}, Z{0, 0}, Move{0, 0};

  Vec2 Direction(Vec3 d) const { return X * d.x + Y * d.y + Z * d.z; }
  /// Where the plane of a node with this matrix lies on the screen.
  Matrix2D Of(const Mat4& world) const {
    return {Direction(Vec3(world[0])), Direction(Vec3(world[1])), Direction(Vec3(world[3])) + Move};
  }
  bool operator==(const CanvasView&) const = default;
};

#pragma once
#include "engine/core/Vector.h"

/// Moves, turns and scales points of the plane.
struct Matrix2D {
  Vec2 X{1, 0}, Y{0, 1};  ///< Where a step right and a step up lead.
  Vec2 Move{0, 0};

  static Matrix2D Make(Vec2 position, float degrees = 0, Vec2 scale = Vec2(1));
  Vec2 Point(Vec2 p) const { return X * p.x + Y * p.y + Move; }
  Vec2 Direction(Vec2 d) const { return X * d.x + Y * d.y; }
  Matrix2D operator*(const Matrix2D& o) const { return {Direction(o.X), Direction(o.Y), Point(o.Move)}; }
  /// The upright box around a transformed rectangle.
  Rect Around(Rect rect) const;
  bool IsUpright() const { return X.y == 0 && Y.x == 0; }
  bool operator==(const Matrix2D&) const = default;
};

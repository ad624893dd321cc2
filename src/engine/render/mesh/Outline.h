#pragma once
#include <vector>

#include "engine/core/Vector.h"

/// A point on a line in the plane, with the direction that points away from the body.
struct OutlinePoint {
  Vec2 Position, Normal;
};

struct OutlineCorner {
  Vec2 Position;
  float Round = 0;
};

/// Draws a line through corners and rounds each by its radius. The body lies to the left of the way: walk
/// counter-clockwise around it. A corner without a radius is a hard edge: two points in one place.
std::vector<OutlinePoint> RoundedOutline(const std::vector<OutlineCorner>& corners, bool closed, int stepsPerCorner);
/// Part of an ellipse around the centre, angles in degrees from +x towards +y.
std::vector<OutlinePoint> ArcOutline(Vec2 radius, float fromDegrees, float toDegrees, int steps);

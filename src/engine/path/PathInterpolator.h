#pragma once
#include <span>
#include <vector>

#include "engine/core/Vector.h"

/// Walks along a line of points by the distance travelled. One object serves many paths; before the first, all is 0.
class PathInterpolator {
public:
  /// Starts at the first point.
  void SetPath(std::span<const Vec3> points);

  float Distance() const { return _distance; }
  /// Goes to a distance from the first point, at most to the last one.
  void SetDistance(float distance);
  /// Goes to the point of the path closest to `position`; of several, to the first.
  void MoveToClosest(Vec3 position);

  float Remaining() const;
  Vec3 Position() const;
  /// The unit direction of travel; at a corner, that of the way ahead.
  Vec3 Tangent() const;

private:
  std::vector<Vec3> _points;      // No two that follow each other are equal.
  std::vector<float> _distances;  // Of each point from the first, along the path.
  size_t _segment = 0;
  float _distance = 0;
};

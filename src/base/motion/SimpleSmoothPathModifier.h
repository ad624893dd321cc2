#pragma once
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Vector.h"

ENUM(SmoothType, Simple, Bezier, OffsetSimple, CurvedNonuniform)

/// Rounds the corners of a path that the grid search has found. Start and end stay where they are; a path that is too
/// short for a method comes back as it is.
struct SimpleSmoothPathModifier {
  using Path = std::vector<Vec3>;

  int32_t subdivisions = 2;  ///< Each segment is halved so often.
  int32_t iterations = 2;
  float strength = 0.5f;
  bool uniformLength = true;  ///< Points at every `maxSegmentLength`, instead of subdivisions.
  float maxSegmentLength = 2;
  float bezierTangentLength = 0.4f;
  float offset = 0.2f;
  float factor = 0.1f;

  /// Empty for a type that isn't known.
  Path Apply(const Path& p, SmoothType smoothType);

  /// Adds points, then moves each towards the middle of its neighbours.
  Path SmoothSimple(const Path& path);
  Path SmoothBezier(const Path& path);
  /// Splits each corner into two that are moved aside by `offset`.
  Path SmoothOffsetSimple(const Path& path) const;
  /// A curve through all corners, whose bulge is set by `factor`.
  Path CurvedNonuniform(const Path& path) const;

  static Vec3 GetPointOnCubic(Vec3 a, Vec3 b, Vec3 tan1, Vec3 tan2, float t);
};

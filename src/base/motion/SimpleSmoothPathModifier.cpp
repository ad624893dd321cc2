/*
 * Makes a path of corners denser or rounder by one of four methods, which `Apply` chooses. The
 * simple method adds points and then relaxes them, the Bezier and the cubic one sample curves
 * between corners, and the offset method splits corners again and again. The helpers above the
 * methods return new lists, except `PullTowardsNeighbours`, which changes its list in place.
 */
#include "base/motion/SimpleSmoothPathModifier.h"

namespace {
using PathPoints = SimpleSmoothPathModifier::Path;

// Needs a path that isn't empty and a spacing above 0, or the inner loop wouldn't end.
PathPoints Resampled(const PathPoints& path, float spacing) {
  PathPoints points;
  // How far into the next segment its first point lies, so that the spacing runs on around
  // corners. With segments of 5 and a spacing of 2, the first gets points at 0, 2 and 4, and the
  // second begins at 1.
  float carried = 0;
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    float length = Distance(path[i], path[i + 1]);
    for (; carried < length; carried += spacing) points.push_back(Lerp(path[i], path[i + 1], carried / length));
    carried -= length;
  }
  points.push_back(path.back());
  return points;
}

/// `pointAt(segment, t)` gives the points of each segment but its end.
template <class PointAt>
PathPoints Subdivided(const PathPoints& path, int32_t halvings, PointAt pointAt) {
  // Two halvings make 4 parts, so 3 corners become 2 * 4 + 1 = 9 points.
  const int32_t parts = 1 << halvings;
  PathPoints points;
  points.reserve((path.size() - 1) * parts + 1);
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    for (int32_t part = 0; part < parts; ++part) points.push_back(pointAt(i, float(part) / float(parts)));
  }
  // Segments leave out their ends, since each is the start of the next; the last one has to be
  // added.
  points.push_back(path.back());
  return points;
}

void PullTowardsNeighbours(PathPoints& points, float strength) {
  Vec3 before = points.front();
  for (size_t i = 1; i + 1 < points.size(); ++i) {
    // `exchange` returns the point as it was, so the next one is pulled towards its old place and
    // the result doesn't lean in the direction of the loop. With strength 0.5, a 4 between two
    // zeros becomes 2.
    before = std::exchange(points[i], Lerp(points[i], (before + points[i + 1]) / 2.0f, strength));
  }
}

// Each segment gives its two ends, so n points become 2(n - 1). With offset 0.2, the corner (10,
// 0) of the x-z path (0, 0), (10, 0), (10, 10) becomes (10, -0.2) and (10.2, 0).
PathPoints WithSplitCorners(const PathPoints& path, float offset) {
  PathPoints points;
  points.reserve(path.size() * 2);
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    const Vec3 a = path[i], b = path[i + 1];
    const Vec3 aside = Normalize(Vec3(a.z - b.z, 0, b.x - a.x)) * offset;
    auto awayFrom = [&](Vec3 neighbour) {
      // The sign tells on which side of the segment the neighbour lies, and the end moves to the
      // other side. Near 0 the three points are in line and nothing is moved.
      float side = (b.x - a.x) * (neighbour.z - a.z) - (b.z - a.z) * (neighbour.x - a.x);
      return std::abs(side) <= 1e-7f ? Vec3(0) : side < 0 ? aside : -aside;
    };
    // The first and last points of the path have no neighbour beyond them and stay in place.
    points.push_back(i > 0 ? a + awayFrom(path[i - 1]) : a);
    points.push_back(i + 2 < path.size() ? b + awayFrom(path[i + 2]) : b);
  }
  return points;
}
}  // namespace

PathPoints SimpleSmoothPathModifier::Apply(const Path& p, SmoothType smoothType) {
  switch (smoothType) {
    case SmoothType::Simple: return SmoothSimple(p);
    case SmoothType::Bezier: return SmoothBezier(p);
    case SmoothType::OffsetSimple: return SmoothOffsetSimple(p);
    case SmoothType::CurvedNonuniform: return CurvedNonuniform(p);
  }
  return {};
}

PathPoints SimpleSmoothPathModifier::SmoothSimple(const Path& path) {
  if (path.size() < 2) return path;
  Path points;
  if (uniformLength) {
    // The limits are written back into the settings. This one keeps the loop in `Resampled` going
    // forward.
    maxSegmentLength = std::max(maxSegmentLength, 0.005f);
    points = Resampled(path, maxSegmentLength);
  } else {
    // At most 1024 parts for a segment.
    subdivisions = std::clamp(subdivisions, 0, 10);
    points = Subdivided(path, subdivisions, [&](size_t i, float t) { return Lerp(path[i], path[i + 1], t); });
  }
  for (int32_t pass = 0; strength > 0 && pass < iterations; ++pass) PullTowardsNeighbours(points, strength);
  return points;
}

PathPoints SimpleSmoothPathModifier::SmoothBezier(const Path& path) {
  subdivisions = std::max(subdivisions, 0);
  if (path.empty()) return path;
  return Subdivided(path, subdivisions, [&](size_t i, float t) {
    const Vec3 a = path[i], b = path[i + 1];
    // The handles on both sides of a corner are mirror images along the line between its
    // neighbours, so the curve passes without a kink. At the ends of the path, the end point
    // stands in for the missing neighbour.
    Vec3 first = a + (b - path[i > 0 ? i - 1 : 0]) * bezierTangentLength;
    Vec3 second = b + (a - path[std::min(i + 2, path.size() - 1)]) * bezierTangentLength;
    float rest = 1 - t;
    return rest * rest * rest * a + 3 * rest * rest * t * first + 3 * rest * t * t * second + t * t * t * b;
  });
}

PathPoints SimpleSmoothPathModifier::SmoothOffsetSimple(const Path& path) const {
  // The points beyond two double with each pass: 12 passes turn 3 points into 4098.
  if (path.size() <= 2 || iterations < 1 || iterations > 12) return path;
  Path points = path;
  for (int32_t pass = 0; pass < iterations; ++pass) points = WithSplitCorners(points, offset);
  return points;
}

PathPoints SimpleSmoothPathModifier::CurvedNonuniform(const Path& path) const {
  // A step of 0 or less would keep the sampling loop from ending.
  if (maxSegmentLength <= 0 || path.size() < 2) return path;
  Path points;
  Vec3 tangent = Normalize(path[1] - path[0]);
  for (size_t i = 0; i + 1 < path.size(); ++i) {
    const Vec3 a = path[i], b = path[i + 1];
    Vec3 next = Normalize(b - a);
    // The direction at a corner is the mean of those of its two segments; the last segment keeps
    // its own.
    if (i + 2 < path.size()) next = Normalize(Normalize(path[i + 2] - b) + next);
    const float length = Distance(a, b);
    for (float along = 0; along <= length; along += maxSegmentLength) {
      float t = length > 0 ? along / length : 0;
      points.push_back(GetPointOnCubic(a, b, tangent * length * factor, next * length * factor, t));
    }
    // The next segment leaves in the direction in which this one arrived, which keeps the corner
    // smooth.
    tangent = next;
  }
  points.back() = path.back();
  return points;
}

// A Hermite cubic: `a` at t = 0 and `b` at t = 1, where both tangents weigh nothing. At 0.5 it is
// (a + b) / 2 + (tan1 - tan2) / 8.
Vec3 SimpleSmoothPathModifier::GetPointOnCubic(Vec3 a, Vec3 b, Vec3 tan1, Vec3 tan2, float t) {
  float t2 = t * t, t3 = t2 * t;
  return a * (2 * t3 - 3 * t2 + 1) + tan1 * (t3 - 2 * t2 + t) + b * (-2 * t3 + 3 * t2) + tan2 * (t3 - t2);
}

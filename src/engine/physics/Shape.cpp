/*
 * Measures gaps between spheres, capsules and boxes, and finds where rays enter them. A round
 * shape is a line from Center - Half to Center + Half with Radius around it, so two of them come
 * down to the nearest points of two lines. A round shape against a box is solved in the box's own
 * frame, two boxes by comparing their widths along separating directions. Overlaps, GapBetween and
 * CastRay choose the routine by IsBox; nothing is kept between calls.
 */
#include "engine/physics/Shape.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <initializer_list>

namespace {
constexpr float surface = 0.001f;  // rays that start this near to a surface count as starting on it
// Compared with squared lengths: an axis whose half is shorter than about 1e-6 counts as a point.
constexpr float tiny = 1e-12f;

float Clamp1(float t) { return std::clamp(t, -1.0f, 1.0f); }

bool IsUpright(const Shape& round) { return round.Half.x == 0 && round.Half.z == 0; }

/// From the nearest point of b's axis to the nearest point of a's.
Vec3 BetweenAxes(const Shape& a, const Shape& b) {
  Vec3 between = a.Center - b.Center;
  if (IsUpright(a) && IsUpright(b)) {  // as all are that stand on the ground, and spheres
    // Only y can shrink: with centres 3 apart in height and halves of 1 and 0.5, 1.5 remains.
    // Where the axes overlap in height, y becomes 0.
    float reach = std::abs(a.Half.y) + std::abs(b.Half.y);
    between.y -= std::clamp(between.y, -reach, reach);
    return between;
  }
  float aa = glm::dot(a.Half, a.Half), bb = glm::dot(b.Half, b.Half);
  float s = 0, t = 0;
  // s and t run from -1 to 1 along the axes of a and b. s is first solved for endless lines and
  // clamped, then t is the best for that s, and s again the best for that t, since clamping one
  // moves the other's optimum. For nearly parallel axes the square is close to 0 and s simply
  // starts at the middle.
  if (aa > tiny && bb > tiny) {
    float ab = glm::dot(a.Half, b.Half), ac = glm::dot(a.Half, between), bc = glm::dot(b.Half, between);
    float square = aa * bb - ab * ab;
    if (square > 1e-6f * aa * bb) s = Clamp1((ab * bc - ac * bb) / square);
    t = Clamp1((ab * s + bc) / bb);
    s = Clamp1((ab * t - ac) / aa);
  } else if (aa > tiny) {
    s = Clamp1(-glm::dot(a.Half, between) / aa);
  } else if (bb > tiny) {
    t = Clamp1(glm::dot(b.Half, between) / bb);
  }
  return between + a.Half * s - b.Half * t;
}

Gap GapBetweenRound(const Shape& a, const Shape& b, bool planar) {
  Vec3 between = BetweenAxes(a, b);
  float reach = a.Radius + b.Radius, height = planar ? between.y : 0;
  if (planar) between.y = 0;
  if (std::abs(height) >= reach) return {std::abs(height) - reach, Vec3(0)};
  // At a fixed height the shapes touch at a shorter distance over the ground: radii that sum to
  // 0.5 and a height of 0.3 leave a reach of 0.4.
  if (height != 0) reach = std::sqrt(reach * reach - height * height);
  float length = glm::length(between);
  return {length - reach, length > 1e-6f ? between / length : Right};  // in one place: any way out will do
}

/// Where on the round shape's axis (-1 … 1) it is nearest to the box; all in the box' own frame. The distance from a
/// box is convex along a line and its slope piecewise linear, with a corner wherever the line crosses the plane of a
/// face.
float NearestToBox(Vec3 center, Vec3 half, Vec3 box) {
  // Half the derivative of the squared distance by t. Below 0, going on towards 1 still leads
  // nearer to the box.
  auto slope = [&](float t) {
    Vec3 point = center + half * t;
    return glm::dot(half, point - glm::clamp(point, -box, box));
  };
  float low = -1, high = 1, slopeLow = slope(low), slopeHigh = slope(high);
  if (slopeLow >= 0) return low;
  if (slopeHigh <= 0) return high;
  for (int axis = 0; axis < 3; ++axis) {
    if (half[axis] == 0) continue;
    for (float face : {-box[axis], box[axis]}) {
      float t = (face - center[axis]) / half[axis];
      // Each corner inside the bracket replaces one of its ends, with slopeLow kept below 0 and
      // slopeHigh at 0 or above. After all six planes no corner is left between them.
      if (!(t > low && t < high)) continue;
      float here = slope(t);
      (here < 0 ? low : high) = t;
      (here < 0 ? slopeLow : slopeHigh) = here;
    }
  }
  // The slope is now linear here, so its zero follows by proportion: slopes of -2 at t = 0 and 6
  // at t = 1 give 0.25. The signs kept above rule out a division by 0.
  return low + (high - low) * slopeLow / (slopeLow - slopeHigh);
}

Gap GapToBox(const Shape& round, const Shape& box, bool planar) {
  Quat back = glm::conjugate(box.Turn);
  Vec3 center = back * (round.Center - box.Center), half = back * round.Half;
  bool isSphere = glm::dot(half, half) < tiny;
  Vec3 point = isSphere ? center : center + half * NearestToBox(center, half, box.Half);
  Vec3 out = point - glm::clamp(point, -box.Half, box.Half);
  float distance = glm::length(out);
  if (distance > 1e-6f) {
    Vec3 normal = box.Turn * (out / distance);
    if (planar) normal.y = 0;
    return {distance - round.Radius, normal};
  }
  // The axis itself is inside: out through the face that is nearest.
  Gap best{-1e30f, Vec3(0)};
  for (int axis = 0; axis < 3; ++axis) {
    Vec3 normal(0);
    normal[axis] = center[axis] < 0 ? -1.0f : 1.0f;
    normal = box.Turn * normal;
    float share = planar ? std::sqrt(normal.x * normal.x + normal.z * normal.z) : 1;
    // A face that looks almost straight up or down can't be left over the ground. The three axes
    // are perpendicular, so at most one drops out.
    if (share < 0.1f) continue;
    if (planar) normal = Vec3(normal.x, 0, normal.z) / share;
    // Negative, and the one closest to 0 wins. With a centre at 0.2, a box half of 1, no axis and
    // a radius of 0.5 it is -1.3; a share of 0.5 doubles that to -2.6.
    float way = (std::abs(center[axis]) - box.Half[axis] - std::abs(half[axis]) - round.Radius) / share;
    if (way > best.Distance) best = {way, normal};
  }
  return best;
}

/// Two boxes are apart exactly where one of these 15 directions tells them apart.
Gap GapBetweenBoxes(const Shape& a, const Shape& b, bool planar) {
  glm::mat3 axesA = glm::mat3_cast(a.Turn), axesB = glm::mat3_cast(b.Turn);
  Vec3 between = a.Center - b.Center;
  Gap best{-1e30f, Vec3(0)};
  // Along a unit normal, `reach` adds the half widths of both boxes. Halves of 1 and 0.5 with
  // centres 1.2 apart give 1.2 - 1.5 = -0.3, an overlap. The greatest distance is kept: above 0 it
  // proves a gap, otherwise it is the shallowest way out.
  auto look = [&](Vec3 normal) {
    float length = glm::length(normal);
    if (length < 1e-3f) return;  // parallel edges: the faces have answered
    normal /= length;
    float reach = 0;
    for (int i = 0; i < 3; ++i) {
      reach += std::abs(glm::dot(axesA[i], normal)) * a.Half[i] + std::abs(glm::dot(axesB[i], normal)) * b.Half[i];
    }
    float way = glm::dot(between, normal);
    float distance = std::abs(way) - reach;
    // The normal has to point from b to a, as the way out for a.
    if (way < 0) normal = -normal;
    float share = std::sqrt(normal.x * normal.x + normal.z * normal.z);
    // Steep directions are dropped only for overlaps; one that separates the boxes must still
    // count.
    if (planar && distance < 0) {  // a way out over the ground is longer than one that leads up as well
      if (share < 0.1f) return;
      distance /= share;
      normal = Vec3(normal.x, 0, normal.z) / share;
    } else if (planar) {
      normal.y = 0;
    }
    if (distance > best.Distance) best = {distance, normal};
  };
  // Faces come before edges, and only a greater distance replaces the best, so a tie keeps the
  // face.
  for (int i = 0; i < 3; ++i) look(axesA[i]), look(axesB[i]);
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) look(glm::cross(axesA[i], axesB[j]));
  }
  return best;
}

bool CastRayOnSphere(Vec3 center, float radius, Vec3 origin, Vec3 direction, float& distance) {
  Vec3 from = origin - center;
  float along = glm::dot(from, direction);
  Vec3 aside = from - direction * along;
  float square = radius * radius - glm::dot(aside, aside);
  if (square < 0) return false;
  // Needs a direction of length 1. From 5 before the centre of a sphere of radius 1, `along` is -5
  // and the distance 4. A start inside or beyond the sphere gives a negative one.
  distance = -along - std::sqrt(square);
  return distance >= 0;
}

bool CastRayOnRound(const Shape& shape, Vec3 origin, Vec3 direction, float& distance) {
  float aa = glm::dot(shape.Half, shape.Half);
  if (aa < tiny) return CastRayOnSphere(shape.Center, shape.Radius, origin, direction, distance);

  Vec3 axis = shape.Half / std::sqrt(aa), from = origin - shape.Center;
  float half = std::sqrt(aa), slope = glm::dot(axis, direction), start = glm::dot(axis, from);
  Vec3 flatFrom = from - axis * start, flatWay = direction - axis * slope;
  // For a ray along the axis, the end it reaches first.
  float a = glm::dot(flatWay, flatWay), end = slope > 0 ? -half : half;
  if (a > 1e-8f) {
    float b = glm::dot(flatFrom, flatWay), c = glm::dot(flatFrom, flatFrom) - shape.Radius * shape.Radius;
    float square = b * b - a * c;
    // The round ends lie within the endless cylinder, so a ray that misses it misses them too.
    if (square < 0) return false;
    distance = (-b - std::sqrt(square)) / a;
    float height = start + distance * slope;
    // Beyond the straight part the ray can only enter through the ball at that end: with a half of
    // 1, a height of 1.4 leads to the end at +1.
    if (std::abs(height) <= half) return distance >= 0;
    end = std::copysign(half, height);
  }
  return CastRayOnSphere(shape.Center + axis * end, shape.Radius, origin, direction, distance);
}

bool CastRayOnBox(const Shape& box, Vec3 origin, Vec3 direction, RayHit& hit) {
  Quat back = glm::conjugate(box.Turn);
  Vec3 from = back * (origin - box.Center), way = back * direction;
  float enter = -1, leave = 1e30f;
  int side = 0;
  for (int axis = 0; axis < 3; ++axis) {
    // A ray parallel to a pair of faces never crosses them, so it must already run between them.
    if (std::abs(way[axis]) < 1e-9f) {
      if (std::abs(from[axis]) > box.Half[axis]) return false;
      continue;
    }
    // Where the ray enters and leaves the space between two faces: from -5 with a way of 1 and a
    // half of 2, at 3 and 7. The box is hit where the last entry comes before the first exit.
    float near = (std::copysign(box.Half[axis], -way[axis]) - from[axis]) / way[axis];
    float far = (std::copysign(box.Half[axis], way[axis]) - from[axis]) / way[axis];
    if (near > enter) enter = near, side = axis;
    leave = std::min(leave, far);
  }
  if (enter < 0 || enter > leave) return false;
  Vec3 normal(0);
  normal[side] = way[side] > 0 ? -1.0f : 1.0f;
  hit = {enter, box.Turn * normal};
  return true;
}
}  // namespace

Vec3 Shape::Extents() const {
  if (!IsBox) return glm::abs(Half) + Radius;
  glm::mat3 axes = glm::mat3_cast(Turn);
  // Each turned axis adds its share to each world axis: a cube with halves of 1, turned by 45
  // degrees about y, reaches about 1.41 along x and z.
  return glm::abs(axes[0]) * Half.x + glm::abs(axes[1]) * Half.y + glm::abs(axes[2]) * Half.z;
}

Vec3 Shape::ClosestPoint(Vec3 point) const {
  Vec3 from = point - Center;
  if (IsBox) {
    Vec3 local = glm::conjugate(Turn) * from, inside = glm::clamp(local, -Half, Half);
    // Returned untouched rather than turned there and back, so no rounding moves a point that lies
    // inside.
    return local == inside ? point : Center + Turn * inside;
  }
  float square = glm::dot(Half, Half);
  Vec3 core = square > tiny ? Half * Clamp1(glm::dot(from, Half) / square) : Vec3(0);
  Vec3 way = from - core;
  float distance = glm::length(way);
  return distance <= Radius ? point : Center + core + way * (Radius / distance);
}

bool Overlaps(const Shape& a, const Shape& b) {
  // Shapes that just touch don't overlap, whichever of the three tests is used.
  if (a.IsBox && b.IsBox) return GapBetweenBoxes(a, b, false).Distance < 0;
  if (a.IsBox || b.IsBox) return GapToBox(a.IsBox ? b : a, a.IsBox ? a : b, false).Distance < 0;
  Vec3 between = BetweenAxes(a, b);
  float reach = a.Radius + b.Radius;
  return glm::dot(between, between) < reach * reach;
}

Gap GapBetween(const Shape& a, const Shape& b, bool planar) {
  if (a.IsBox && b.IsBox) return GapBetweenBoxes(a, b, planar);
  if (b.IsBox) return GapToBox(a, b, planar);
  if (!a.IsBox) return GapBetweenRound(a, b, planar);
  // GapToBox takes the round shape first, so its normal is the way out for b and has to be
  // reversed.
  Gap gap = GapToBox(b, a, planar);
  return {gap.Distance, -gap.Normal};
}

bool CastRay(const Shape& shape, Vec3 origin, Vec3 direction, float length, RayHit& hit) {
  Vec3 toCenter = shape.Center - origin;
  float reach = glm::length(shape.Half) + shape.Radius, along = glm::dot(toCenter, direction);
  if (along < -reach || along - reach > length) return false;
  Vec3 aside = toCenter - direction * along;
  if (glm::dot(aside, aside) > reach * reach) return false;
  if (Distance(shape.ClosestPoint(origin), origin) <= surface) return false;

  float ahead = std::max(0.0f, along - reach);  // start near the shape: far-away starts would cost precision
  Vec3 start = origin + direction * ahead;
  if (shape.IsBox) {
    if (!CastRayOnBox(shape, start, direction, hit)) return false;
  } else {
    if (!CastRayOnRound(shape, start, direction, hit.Distance)) return false;
    Vec3 point = start + direction * hit.Distance;
    float square = glm::dot(shape.Half, shape.Half);
    Vec3 core = square > tiny ? shape.Half * Clamp1(glm::dot(point - shape.Center, shape.Half) / square) : Vec3(0);
    hit.Normal = Normalize(point - shape.Center - core);
  }
  hit.Distance += ahead;
  return hit.Distance <= length;
}

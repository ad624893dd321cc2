/*
 * Does vector, angle and rotation arithmetic on top of glm. Normalize gives zero for vectors too
 * short to have a direction, and RotateTowards and LookRotation test for that zero to choose a
 * fallback. Euler and EulerAngles are a pair that must keep the same order of turns and the same
 * signs. Their angles are in degrees, while RotateTowards takes radians.
 */
#include "engine/core/Vector.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>

namespace {
constexpr float shortest = 1e-5f;

template <class V>
V NormalizeAny(V v) {
  float length = std::sqrt(glm::dot(v, v));
  // A NaN length fails the comparison as well and gives zero.
  return length > shortest ? v / length : V(0);
}

float Positive(float degrees) {
  degrees = std::fmod(degrees, 360.0f);
  // fmod keeps the sign: -450 becomes -90, then 270.
  return degrees < 0 ? degrees + 360.0f : degrees;
}
}  // namespace

Vec2 Normalize(Vec2 v) { return NormalizeAny(v); }
Vec3 Normalize(Vec3 v) { return NormalizeAny(v); }

float Distance(Vec3 a, Vec3 b) { return glm::length(a - b); }
float DistanceXZ(Vec3 a, Vec3 b) { return std::sqrt((a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z)); }

float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }

float InverseLerp(float a, float b, float value) {
  // Equal ends would divide by zero. Falling ranges work: from 10 to 0, the value 4 gives -6 / -10
  // = 0.6.
  return a == b ? 0.0f : std::clamp((value - a) / (b - a), 0.0f, 1.0f);
}

float MoveTowards(float from, float to, float step) {
  return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  Vec3 way = to - from;
  float length = glm::length(way);
  return length <= step || length == 0 ? to : from + way / length * step;
}

Vec3 RotateTowards(Vec3 from, Vec3 to, float radians) {
  Vec3 a = Normalize(from), b = Normalize(to);
  if (a == Vec3(0) || b == Vec3(0)) return from;
  // Rounding can bring the product of two unit vectors slightly beyond 1, where acos gives NaN.
  float angle = std::acos(std::clamp(glm::dot(a, b), -1.0f, 1.0f));
  if (angle <= radians) return b * glm::length(from);
  Vec3 axis = Normalize(glm::cross(a, b));
  if (axis == Vec3(0)) axis = std::abs(a.y) < 0.9f ? Up : Right;  // opposite directions: any way round will do
  return glm::angleAxis(radians, axis) * from;
}

float SmoothDamp(float from, float to, float& velocity, float time, float delta) {
  time = std::max(0.0001f, time);
  float omega = 2.0f / time, x = omega * delta;
  // Approximates exp(-x) without calling it: for x = 1 it is 1 / 2.715 = 0.368.
  float decay = 1.0f / (1.0f + x + 0.48f * x * x + 0.235f * x * x * x);
  float change = from - to;
  float push = (velocity + omega * change) * delta;
  velocity = (velocity - omega * push) * decay;
  float result = to + (change + push) * decay;
  // Both comparisons agree once the target is passed: from 0 to 10, a result of 10.2 makes both
  // true; from 10 to 0, one of -0.1 makes both false.
  if ((to > from) == (result > to)) {  // never beyond the target
    result = to;
    velocity = 0;
  }
  return result;
}

Quat AngleAxis(float degrees, Vec3 axis) { return glm::angleAxis(glm::radians(degrees), Normalize(axis)); }

Quat Euler(Vec3 degrees) {
  return AngleAxis(degrees.y, Up) * AngleAxis(degrees.x, Right) * AngleAxis(degrees.z, Forward);
}

Vec3 EulerAngles(Quat q) {
  Vec3 forward = q * Forward;
  // The turn about z comes first and leaves Forward in place, so only x and y move it, and its
  // height is -sin(x).
  float x = std::asin(std::clamp(-forward.y, -1.0f, 1.0f));
  float y, z;
  if (std::abs(forward.y) > 0.99999f) {  // looking straight up or down: the turn about z cannot be told from y
    Vec3 right = q * Right;
    // With z taken as 0, the turned Right is (cos y, 0, -sin y).
    y = std::atan2(-right.z, right.x);
    z = 0;
  } else {
    y = std::atan2(forward.x, forward.z);
    // These heights are sin(z)·cos(x) and cos(z)·cos(x). As x lies within ±90 degrees, cos(x)
    // isn't negative and the quadrant of z comes out right.
    z = std::atan2((q * Right).y, (q * Up).y);
  }
  return {Positive(glm::degrees(x)), Positive(glm::degrees(y)), Positive(glm::degrees(z))};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  Vec3 z = Normalize(forward);
  if (z == Vec3(0)) return Quat(1, 0, 0, 0);
  Vec3 x = Normalize(glm::cross(up, z));
  // With `up` along the view there is no side axis, so another reference that isn't parallel to z
  // takes its place.
  if (x == Vec3(0)) x = Normalize(glm::cross(std::abs(z.y) > 0.9f ? Forward : Up, z));
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Vec3 Rotate(Quat rotation, Vec3 v) { return rotation * v; }

Mat4 Transform(Vec3 position, Quat rotation, Vec3 scale) {
  glm::mat3 turn = glm::mat3_cast(rotation);
  // Scaling the columns of the turn stretches along the object's own axes, before it is turned.
  return Mat4(Vec4(turn[0] * scale.x, 0), Vec4(turn[1] * scale.y, 0), Vec4(turn[2] * scale.z, 0), Vec4(position, 1));
}

Vec3 TransformPoint(const Mat4& matrix, Vec3 point) { return Vec3(matrix * Vec4(point, 1)); }

void Bounds::Add(Vec3 point) { Min = glm::min(Min, point), Max = glm::max(Max, point); }

void Bounds::Add(const Bounds& other) { Min = glm::min(Min, other.Min), Max = glm::max(Max, other.Max); }

bool Bounds::Contains(Vec3 p) const { return ClosestPoint(p) == p; }

Vec3 Bounds::ClosestPoint(Vec3 point) const { return glm::clamp(point, Min, Max); }

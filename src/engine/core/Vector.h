#pragma once
#include <glm/ext/matrix_float4x4.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/vector_float2.hpp>
#include <glm/ext/vector_float3.hpp>
#include <glm/ext/vector_float4.hpp>
#include <glm/ext/vector_int2.hpp>

// Axes: x right, y up, z forward; the ground is y = 0. A positive turn about y takes +z towards +x.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr Vec3 Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1};

/// The direction of a vector; zero where its length is 0.00001 or less.
Vec2 Normalize(Vec2 v);
Vec3 Normalize(Vec3 v);

float Distance(Vec3 a, Vec3 b);
/// The distance over the ground, heights left out.
float DistanceXZ(Vec3 a, Vec3 b);

float Lerp(float a, float b, float t);  ///< `t` is clamped to 0 … 1.
Vec3 Lerp(Vec3 a, Vec3 b, float t);
/// Where `value` lies between `a` and `b`, clamped to 0 … 1; 0 when both are equal.
float InverseLerp(float a, float b, float value);

/// Moves towards the target by at most `step` and never beyond it.
float MoveTowards(float from, float to, float step);
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);
/// Turns a direction towards another by at most `radians`; its length stays.
Vec3 RotateTowards(Vec3 from, Vec3 to, float radians);
/// Critically damped approach that reaches the target in about `time` seconds; the caller keeps `velocity`.
float SmoothDamp(float from, float to, float& velocity, float time, float delta);

/// A rotation from angles in degrees, applied about z, then x, then y.
Quat Euler(Vec3 degrees);
/// The angles of a rotation in degrees, each from 0 to 360.
Vec3 EulerAngles(Quat rotation);
/// The rotation whose forward axis points along `forward`; identity for a zero vector.
Quat LookRotation(Vec3 forward, Vec3 up = Up);
Quat AngleAxis(float degrees, Vec3 axis);
Vec3 Rotate(Quat rotation, Vec3 v);
/// The matrix that moves, turns and scales, in that order from the left.
Mat4 Transform(Vec3 position, Quat rotation, Vec3 scale);
Vec3 TransformPoint(const Mat4& matrix, Vec3 point);

/// An upright rectangle by its lower left corner and its size.
struct Rect {
  Vec2 Min{0, 0}, Size{0, 0};

  Vec2 Max() const { return Min + Size; }
  Vec2 Center() const { return Min + Size * 0.5f; }
  bool Contains(Vec2 p) const { return p.x >= Min.x && p.y >= Min.y && p.x < Max().x && p.y < Max().y; }
  bool operator==(const Rect&) const = default;
};

/// An axis-aligned box. A new one is empty: it contains nothing and grows by `Add`.
struct Bounds {
  Vec3 Min{1e30f, 1e30f, 1e30f}, Max{-1e30f, -1e30f, -1e30f};

  bool IsEmpty() const { return Min.x > Max.x; }
  Vec3 Center() const { return (Min + Max) * 0.5f; }
  Vec3 Extents() const { return (Max - Min) * 0.5f; }
  void Add(Vec3 point);
  void Add(const Bounds& other);
  bool Contains(Vec3 point) const;
  Vec3 ClosestPoint(Vec3 point) const;
};

/*
 * Converts points between the world, the viewport and pixels of the target, and tests whether
 * balls reach into the view. World points are first sheared by the lean, then brought into camera
 * space and divided by the half picture at their distance; the ways back undo this in reverse. The
 * matrices and the point functions describe the same view, so they must change together.
 */
#include "engine/render/world/CameraView.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>

Vec3 CameraView::LeanPerHeight() const {
  if (Lean == 0) return Vec3(0);
  const Vec3 ahead = ::Rotate(Rotation, Forward);
  return Normalize(Vec3(ahead.x, 0, ahead.z)) * Lean;
}

Mat4 CameraView::ToCamera() const {
  Mat4 lean(1);
  // Column 1 is multiplied by a point's y: with a lean of 0.8, a point 2 units up shifts 1.6 along
  // the ground and keeps its height, which lets WithoutLean subtract the same shift.
  lean[1] += Vec4(LeanPerHeight(), 0);
  return glm::mat4_cast(glm::conjugate(Rotation)) * Transform(-Position, Quat(1, 0, 0, 0), Vec3(1)) * lean;
}

Mat4 CameraView::Projection(Int2 target) const {
  const Vec2 pixels = glm::max(Vec2(target) * Area.Size, Vec2(1));
  const float aspect = pixels.x / pixels.y;
  if (Orthographic) return glm::orthoLH_NO(-Size * aspect, Size * aspect, -Size, Size, Near, Far);
  return glm::perspectiveLH_NO(glm::radians(Angle), aspect, Near, Far);
}

Vec2 CameraView::HalfPicture(float distance, Int2 target) const {
  const Vec2 pixels = glm::max(Vec2(target) * Area.Size, Vec2(1));
  const float height = Orthographic ? Size : std::tan(glm::radians(Angle) / 2) * distance;
  return {height * pixels.x / pixels.y, height};
}

// Gauges and numbers ask for hundreds of points in each frame, so this goes without matrices.
Vec3 CameraView::WorldToViewport(Vec3 world, Int2 target) const {
  const Vec3 seen = ::Rotate(glm::conjugate(Rotation), world + LeanPerHeight() * world.y - Position);
  return {Vec2(seen) / HalfPicture(seen.z, target) * 0.5f + 0.5f, seen.z};
}

Vec3 CameraView::ViewportToWorld(Vec3 viewport, Int2 target) const {
  const Vec2 plane = (Vec2(viewport) * 2.f - 1.f) * HalfPicture(viewport.z, target);
  return WithoutLean(Position + ::Rotate(Rotation, Vec3(plane, viewport.z)));
}

Vec3 CameraView::WorldToScreen(Vec3 world, Int2 target) const {
  const Vec3 viewport = WorldToViewport(world, target);
  return {(Area.Min + Vec2(viewport) * Area.Size) * Vec2(target), viewport.z};
}

Vec3 CameraView::ScreenToWorld(Vec3 pixel, Int2 target) const {
  return ViewportToWorld({(Vec2(pixel) / Vec2(target) - Area.Min) / Area.Size, pixel.z}, target);
}

CameraView::Ray CameraView::ScreenRay(Vec2 pixel, Int2 target) const {
  const Vec3 origin = ScreenToWorld({pixel, Near}, target);
  return {origin, Normalize(ScreenToWorld({pixel, Near + 1}, target) - origin)};
}

ViewRoom::ViewRoom(const Mat4& toClip) {
  const Mat4 rows = glm::transpose(toClip);
  for (int i = 0; i < 6; ++i) {
    // i = 0 gives the wall w - x >= 0 and i = 1 gives w + x >= 0, then y and z follow; depth runs
    // from -w to w, as the _NO projections make it.
    _walls[i] = rows[3] + rows[i / 2] * (i % 2 ? 1.f : -1.f);
    // With a normal of length 1, the dot product in Reaches is a distance in world units that can
    // be compared with the radius.
    _walls[i] /= glm::length(Vec3(_walls[i]));
  }
}

bool ViewRoom::Reaches(Vec3 center, float radius) const {
  for (const Vec4& wall : _walls)
    if (glm::dot(wall, Vec4(center, 1)) < -radius) return false;
  return true;
}

#include "engine/render/world/CameraView.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

Vec3 CameraView::LeanPerHeight() const {
  if (Lean == 0) return Vec3(0);
  const Vec3 ahead = ::Rotate(Rotation, Forward);
  return Normalize(Vec3(ahead.x, 0, ahead.z)) * Lean;
}

Mat4 CameraView::ToCamera() const {
  Mat4 lean(1);
  lean[1] += Vec4(LeanPerHeight(), 0);
  return glm::mat4_cast(glm::conjugate(Rotation)) * Transform(-Position, Quat(1, 0, 0, 0), Vec3(1)) * lean;
}

Mat4 CameraView::Projection(Int2 target) const {
  const Vec2 pixels = glm::max(Vec2(target) * Area.Size, Vec2(1));
  const float aspect = pixels.x / pixels.y;
  if (Orthographic) return glm::orthoLH_NO(-Size * aspect, Size * aspect, -Size, Size, Near, Far);
  return glm::perspectiveLH_NO(glm::radians(Angle), aspect, Near, Far);
}

Vec3 CameraView::WorldToViewport(Vec3 world, Int2 target) const {
  const Vec4 inCamera = ToCamera() * Vec4(world, 1);
  const Vec4 clip = Projection(target) * inCamera;
  return {Vec2(clip) / clip.w * 0.5f + 0.5f, inCamera.z};
}

Vec3 CameraView::ViewportToWorld(Vec3 viewport, Int2 target) const {
  const Mat4 projection = Projection(target);
  const float w = Orthographic ? 1 : viewport.z;
  const Vec2 plane = (Vec2(viewport) * 2.f - 1.f) * w / Vec2(projection[0][0], projection[1][1]);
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

#pragma once
#include <cstdint>
#include <optional>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"

/// What a camera sees: where it stands, its lens, and which layers. Points on the screen count in pixels from the lower
/// left corner; a viewport point runs from (0, 0) to (1, 1). Their z is the distance in front of the camera.
struct CameraView {
  Vec3 Position{0, 0, 0};
  Quat Rotation{1, 0, 0, 0};
  bool Orthographic = true;
  float Size = 5;    ///< Half the height that an orthographic camera sees, in world units.
  float Angle = 60;  ///< The whole vertical angle of a perspective camera, in degrees.
  float Near = 0.1f, Far = 200;
  /// How far upright things lean away from the camera, as a share of their height. Seen steeply from above, toys with
  /// 0.8 show their faces, while the ground stays as it is.
  float Lean = 0;
  Rect Area{{0, 0}, {1, 1}};  ///< The part of the target that it fills.
  uint32_t Layers = ~0u;
  std::optional<Color> Background = Color{0, 0, 0, 0};  ///< None: draws over what is there.

  Mat4 ToCamera() const;
  Mat4 Projection(Int2 target) const;
  Mat4 ToClip(Int2 target) const { return Projection(target) * ToCamera(); }

  Vec3 WorldToViewport(Vec3 world, Int2 target) const;
  Vec3 ViewportToWorld(Vec3 viewport, Int2 target) const;
  Vec3 WorldToScreen(Vec3 world, Int2 target) const;
  Vec3 ScreenToWorld(Vec3 pixel, Int2 target) const;

  /// The way from the world towards an orthographic camera; where it stands, for a perspective one.
  Vec3 WayToEye() const { return Normalize(WithoutLean(Rotate(Rotation, -Forward))); }
  Vec3 Eye() const { return WithoutLean(Position); }

  struct Ray {
    Vec3 Origin, Direction;
  };
  Ray ScreenRay(Vec2 pixel, Int2 target) const;
  /// Where a point or a way, seen as leaning, lies in the world.
  Vec3 WithoutLean(Vec3 v) const { return v - LeanPerHeight() * v.y; }
  Vec3 LeanPerHeight() const;

private:
  /// Half the width and height of the picture, in world units, at a distance.
  Vec2 HalfPicture(float distance, Int2 target) const;
};

/// The room that a camera sees.
class ViewRoom {
public:
  ViewRoom() = default;
  explicit ViewRoom(const Mat4& toClip);

  /// False only where nothing inside the ball can be seen.
  bool Reaches(Vec3 center, float radius) const;

private:
  Vec4 _walls[6]{};
};

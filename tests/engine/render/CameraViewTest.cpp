/*
 * Checks that a camera's view maps points to pixels and back without loss, and that the pixels are
 * the expected ones. The first test sends points there and back through three kinds of view, the
 * second compares with numbers worked out by hand. No display is needed, as the views are plain
 * values.
 */
#include "engine/render/world/CameraView.h"

#include <gmock/gmock.h>

namespace {

MATCHER_P(IsNear, point, "") { return Distance(Vec3(arg), Vec3(point)) < 0.002f; }

TEST(CameraView, PointsGoToTheScreenAndBack) {
  const Quat tilt = Euler({50, 20, 0});
  const CameraView views[] = {
      {.Position = {1, 20, -12}, .Rotation = tilt, .Size = 11},
      {.Position = {1, 20, -12}, .Rotation = tilt, .Size = 11, .Lean = 0.47f, .Area = {{0.25f, 0}, {0.5f, 0.5f}}},
      {.Position = {1, 20, -12}, .Rotation = tilt, .Orthographic = false, .Angle = 40, .Lean = 0.3f},
  };
  const Int2 screen(720, 1280);
  for (const CameraView& view : views) {
    for (Vec3 point : {Vec3(0, 0, 0), Vec3(2, 1.5f, -1)}) {
      const Vec3 pixel = view.WorldToScreen(point, screen);
      EXPECT_THAT(view.ScreenToWorld(pixel, screen), IsNear(point));
      EXPECT_THAT(view.ViewportToWorld(view.WorldToViewport(point, screen), screen), IsNear(point));

      // The point's nearest place on the ray must be the point itself. The dot product is a
      // distance only if direction has length 1.
      const auto [origin, direction] = view.ScreenRay(Vec2(pixel), screen);
      EXPECT_THAT(origin + direction * glm::dot(point - origin, direction), IsNear(point));
    }
  }
}

TEST(CameraView, SeesUpRightAndDistance) {
  const CameraView view{.Position = {0, 0, -10}, .Size = 5};
  // Size is half the height: 10 units on 200 pixels make 20 pixels a unit. So {1, 2, 5} lands at
  // 50 + 20 and 100 + 40, and 15 before the camera.
  EXPECT_THAT(view.WorldToScreen({0, 0, 0}, {100, 200}), IsNear(Vec3(50, 100, 10)));
  EXPECT_THAT(view.WorldToScreen({1, 2, 5}, {100, 200}), IsNear(Vec3(70, 140, 15)));
  // Seen from above, upright things are foreshortened; with the right lean they stand at their full height.
  const CameraView battle{.Rotation = Euler({50, 0, 0}), .Size = 5, .Lean = 0.466f};
  EXPECT_NEAR(battle.WorldToScreen({0, 1, 0}, {100, 200}).y - battle.WorldToScreen({0, 0, 0}, {100, 200}).y, 20, 0.05f);
}

}  // namespace

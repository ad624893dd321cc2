/*
 * Sets the size that the game is drawn with from a wanted height and the proportions of the
 * screen, and converts boxes back to the original pixels. Both rest on `GetDefaultResolution`,
 * which remembers the size at its first call and so has to run before the size is changed.
 */
#include "base/device/ScreenResolutionController.h"

#include "base/device/OptionSaveData.h"
#include "engine/render/components/Camera.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/Canvas.h"
#include "platform/device/Device.h"

void ScreenResolutionController::Initialize() {
  // A reference into the shared options: raising the choice below changes the held record, but
  // doesn't save it.
  int32_t& choice = OptionSaveData::Instance()->ResolutionTypeIndex;
  if (GetDefaultResolution().y > HighResolutionHeight) choice = int32_t(ResolutionType::High);
  UpdateResolution(ResolutionType(choice));
}

void ScreenResolutionController::UpdateResolution(ResolutionType type) {
  UpdateResolutionFromHeight(type == ResolutionType::High     ? HighResolutionHeight
                             : type == ResolutionType::Middle ? MiddleResolutionHeight
                                                              : LowResolutionHeight);
}

void ScreenResolutionController::UpdateResolutionFromHeight(float newHeight) {
  Vec2 screen = GetDefaultResolution();
  bool isPhone = Device::Kind() != DeviceKind::Other;  // an upright game stays in its window on a desk
  // The width follows from the proportions: a screen of 1000 x 2000 at height 1440 gives 0.5 *
  // 1440 = 720. Fractions are cut off.
  Engine::SetScreenSize({int(screen.x / screen.y * newHeight), int(newHeight)}, isPhone);
}

Vec2 ScreenResolutionController::GetDefaultResolution() {
  static const Vec2 first = Interface::ScreenSize();
  return first;
}

Rect ScreenResolutionController::ToScreenRect(const Box& rect) {
  const Vec2 screen = Interface::ScreenSize();
  auto canvas = rect.GetNode().GetAbove<Canvas>();
  auto camera = canvas ? canvas->GetCamera() : nullptr;
  // With a camera, a corner becomes a share of the screen and then pixels; without one, its
  // coordinates are taken as pixels already.
  auto toPixel = [&](Vec3 corner) { return camera ? Vec2(camera->WorldToViewport(corner)) * screen : Vec2(corner); };

  auto corners = rect.Corners();
  Vec2 topLeft = toPixel(corners[1]), bottomRight = toPixel(corners[3]);
  // One factor serves both axes, since resizing keeps the proportions. With a default width of
  // 1440 and a present one of 720 it is 2: a top edge at y 1340 of 1440 lies 100 from the top and
  // comes out as 200.
  float scale = GetDefaultResolution().x / screen.x;
  return {Vec2(topLeft.x, screen.y - topLeft.y) * scale,
          Vec2(bottomRight.x - topLeft.x, topLeft.y - bottomRight.y) * scale};
}

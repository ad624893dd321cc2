/*
 * Fits the camera's size to the screen in each frame.
 */
#include "sample/battle/ShotFit.h"

#include "engine/render/components/RenderWorld.h"

void ShotFit::Update() {
  const Vec2 screen(RenderWorld::ScreenSize());
  // Size is half the height: on a screen of 1000 by 2000, a width of 16 needs a height of 32, so
  // it becomes 16.
  Get<VirtualCamera>()->Size = std::max(_area.y, _area.x * screen.y / screen.x) * 0.5f;
}

/*
 * Pushes a box back inside the screen, working directly in pixels.
 */
#include "framework/ui/AdjustPositionByScreenSpace.h"

#include "engine/core/FrameLoop.h"
#include "engine/ui/Interface.h"

void AdjustPositionByScreenSpace::Auto() {
  _running = EveryLateFrame().Subscribe(_box.get(), [box = _box] { KeepInside(*box); });
}

void AdjustPositionByScreenSpace::KeepInside(Box& box) {
  auto corners = box.Corners();
  Vec2 low(corners[0]), high(corners[2]), screen(Interface::ScreenSize());
  // On a screen 1000 wide, a right edge at 1040 gives -40, a left edge at -15 gives +15.
  Vec2 shift = glm::max(-low, Vec2(0)) + glm::min(screen - high, Vec2(0));
  if (shift == Vec2(0)) return;
  Node& node = box.GetNode();
  node.SetPosition(node.Position() + Vec3(shift, 0));
}

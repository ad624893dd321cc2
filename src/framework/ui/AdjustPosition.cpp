/*
 * Measures two opposite corners of the box in view coordinates and moves its node by what sticks
 * out.
 */
#include "framework/ui/AdjustPosition.h"

#include "engine/core/FrameLoop.h"

void AdjustPosition::Auto() {
  _running = EveryLateFrame().Subscribe(_transform.get(), [this] { UpdatePosition(); });
}

void AdjustPosition::UpdatePosition() const {
  const auto corners = _transform->Corners();
  const Vec2 low(ToViewport(corners[0])), high(ToViewport(corners[2]));
  // A low edge at -0.1 gives +0.1, a high edge at 1.2 gives -0.2.
  const Vec2 shift = glm::max(-low, Vec2(0)) - glm::max(high - 1.0f, Vec2(0));
  if (glm::dot(shift, shift) < 1e-10f) return;
  Node& node = _transform->GetNode();
  node.SetPosition(ToWorld(ToViewport(node.Position()) + Vec3(shift, 0)));
  node.SetLocalPosition(Vec3(Vec2(node.LocalPosition()), 0));  // in the plane of its parent
}

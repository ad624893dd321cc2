/*
 * Moves a view, in each late frame, to where a node of the field appears: directly in screen
 * pixels, or through the viewport and a second camera. The subscription stops itself once the view
 * is gone.
 */
#include "battle/view/overlay/FloatingElement.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Time.h"
#include "engine/ui/Box.h"
#include "framework/ui/AdjustPositionByScreenSpace.h"

void FloatingElement::Floating(bool smooth) {
  _following = EveryLateFrame().Subscribe(this, [this, smooth] {
    if (!_self) return Stop();
    Place(smooth);
    if (Box* box = _checkOut ? Box::Of(*_self) : nullptr) AdjustPositionByScreenSpace(box).UpdatePosition();
  });
  // Without gliding, so that a smooth view starts on its target and doesn't travel there from its
  // old place.
  Place(false);
}

void FloatingElement::Place(bool smooth) {
  constexpr float glideWithin = 300, glideRate = 5;  // pixels, and shares of the way in a second
  if (!_worldCamera || !_target) return;
  Vec3 point = _worldCamera->WorldToScreen(_target->Position());
  // From 100 pixels away, a frame of 0.02 seconds moves it by 10. From 300 on it jumps.
  if (Vec3 now = _self->Position(); smooth && glm::distance(now, point) < glideWithin) {
    point = glm::mix(now, point, std::min(Time::Delta() * glideRate, 1.0f));
  }
  _self->SetPosition(point);
}

void FloatingElementByUICamera::Floating() {
  _following = EveryLateFrame().Subscribe(this, [this] { _self ? Place() : Stop(); });
}

void FloatingElementByUICamera::Place() {
  if (!_worldCamera || !_uiCamera || !_target) return;
  Vec3 viewport = _worldCamera->WorldToViewport(_target->Position());
  if (_checkOut) viewport = Vec3(glm::clamp(Vec2(viewport), 0.0f, 1.0f), viewport.z);
  auto parent = _self->Parent();
  // The depth comes from the parent, which keeps the view in the plane of its canvas.
  _self->SetPosition({Vec2(_uiCamera->ViewportToWorld(viewport)), parent ? parent->Position().z : 0});
  if (Box* box = _checkOut ? Box::Of(*_self) : nullptr)
    ::AdjustPositionByCameraViewPort(box, _uiCamera).UpdatePosition();
}

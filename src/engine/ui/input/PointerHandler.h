#pragma once
#include "engine/core/Vector.h"

struct PointerEvent {
  int Finger = 0;
  Vec2 Position{0, 0};  ///< Pixels from the screen's lower left corner, as world positions on the canvas.
  Vec2 Start{0, 0};     ///< Where the finger came down.
  Vec2 Delta{0, 0};     ///< Since the event before.
};

/// What a component implements to be touched. The touch goes to the nearest node, from the touched one upwards, with a
/// handler that takes it; all handlers on that node hear of it. On release they do so in this order: click, up, end of
/// drag.
class PointerHandler {
public:
  virtual ~PointerHandler() = default;

  virtual bool TakesPress() const { return true; }
  virtual void OnPointerDown(const PointerEvent&) {}
  /// Comes for every down, wherever the finger is by then and whatever has opened over the node.
  virtual void OnPointerUp(const PointerEvent&) {}
  /// The finger has left the node while it was down, something has covered it, or a drag has taken the finger over.
  virtual void OnPointerExit(const PointerEvent&) {}
  /// The finger, still down, came back.
  virtual void OnPointerReturn(const PointerEvent&) {}
  /// Released on the same, uncovered node, and not after a drag.
  virtual void OnPointerClick(const PointerEvent&) {}

  /// Whether a drag that starts in this direction is for this component.
  virtual bool TakesDrag(Vec2 direction) const { return false; }
  /// The finger came down where a drag may start: what glides stops.
  virtual void OnDragReady(const PointerEvent&) {}
  virtual void OnDragStart(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
  /// Steps of a mouse wheel in `Delta`; true where it was used.
  virtual bool OnWheel(const PointerEvent&) { return false; }
};

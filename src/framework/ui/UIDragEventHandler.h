/*
 * Passes the start, the moves and the end of a drag from the pointer callbacks to three subjects
 * that others subscribe to. It holds no state of the drag itself, so a listener that needs the
 * path must record it.
 */
#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/input/PointerHandler.h"

/// Hands the drags on its node on as streams. Taps are left to others.
class UIDragEventHandler : public Component, public PointerHandler {
public:
  Observable<PointerEvent>& OnBegin() { return _subjectBegin; }
  Observable<PointerEvent>& OnDragging() { return _subjectDrag; }
  Observable<PointerEvent>& OnEnd() { return _subjectEnd; }

  bool TakesPress() const override { return false; }
  // Claims drags in every direction, whether or not anybody listens.
  bool TakesDrag(Vec2) const override { return true; }
  void OnDragStart(const PointerEvent& event) override { _subjectBegin.Send(event); }
  void OnDrag(const PointerEvent& event) override { _subjectDrag.Send(event); }
  void OnDragEnd(const PointerEvent& event) override { _subjectEnd.Send(event); }

private:
  Subject<PointerEvent> _subjectBegin, _subjectDrag, _subjectEnd;
};

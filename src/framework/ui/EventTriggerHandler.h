#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/input/PointerHandler.h"

/// Hands the touches of its node on as streams, beside whatever else is on the node. It takes drags only while somebody
/// listens to them, so that a list around it can still be moved.
class EventTriggerHandler : public Component, public PointerHandler {
public:
  Observable<PointerEvent>& OnEventDown() { return _subjectDown; }
  /// Comes for every down. After a tap the click comes first; after a drag the drag's end comes last.
  Observable<PointerEvent>& OnEventUp() { return _subjectUp; }
  Observable<PointerEvent>& OnEventExit() { return _subjectExit; }
  Observable<PointerEvent>& OnEventDrag() { return _subjectDrag; }
  Observable<PointerEvent>& OnEventDragEnd() { return _subjectDragEnd; }

  bool TakesDrag(Vec2) const override { return _subjectDrag.HasSubscribers() || _subjectDragEnd.HasSubscribers(); }
  void OnPointerDown(const PointerEvent& event) override { _subjectDown.Send(event); }
  void OnPointerUp(const PointerEvent& event) override { _subjectUp.Send(event); }
  void OnPointerExit(const PointerEvent& event) override { _subjectExit.Send(event); }
  void OnDrag(const PointerEvent& event) override { _subjectDrag.Send(event); }
  void OnDragEnd(const PointerEvent& event) override { _subjectDragEnd.Send(event); }

private:
  Subject<PointerEvent> _subjectDown, _subjectUp, _subjectExit, _subjectDrag, _subjectDragEnd;
};

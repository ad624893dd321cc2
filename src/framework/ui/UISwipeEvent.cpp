/*
 * Measures the speed of a drag at its end and reports a fast one as a swipe. The drag events only
 * note the latest position; Follow logs the movement of each frame, and Finish judges the log.
 */
#include "framework/ui/UISwipeEvent.h"

#include "engine/core/FrameLoop.h"
#include "engine/ui/Interface.h"

void UISwipeEvent::Initialize(Handle<UIDragEventHandler> drag, float minScreenShare) {
  // Worked out once here: a share of 0.2 on a width of 1000 gives 200 pixels.
  float threshold = minScreenShare * float(Interface::ScreenSize().x);
  drag->OnBegin().Subscribe(this, [this](const PointerEvent& event) {
    _dragging = true;
    _dragList.clear();
    _position = _oldPosition = event.Position;
  });
  drag->OnDragging().Subscribe(this, [this](const PointerEvent& event) { _position = event.Position; });
  drag->OnEnd().Subscribe(this, [=, this](const PointerEvent&) { Finish(threshold); });
  EveryFrame().Subscribe(this, [this] { Follow(); });
}

void UISwipeEvent::Follow() {
  if (!_dragging) return;
  _dragList.push_back({_position - std::exchange(_oldPosition, _position), Time::Delta()});
  float sum = 0;
  for (auto& log : _dragList) sum += log.Time;
  // The oldest frames go until the rest fits into CheckTime.
  for (; sum > CheckTime && !_dragList.empty(); _dragList.pop_front()) sum -= _dragList.front().Time;
}

void UISwipeEvent::Finish(float threshold) {
  _dragging = false;
  DragLog sum;
  for (auto& log : _dragList) {
    sum.Move += log.Move;
    sum.Time += log.Time;
  }
  if (sum.Time == 0) return;
  // 150 pixels in 0.05 seconds become 300 in a CheckTime of 0.1, which passes a threshold of 200.
  Vec2 way = sum.Move * (CheckTime / sum.Time);
  float length = glm::length(way);
  if (length > threshold) _subjectSwipe.Send(way / length);
}

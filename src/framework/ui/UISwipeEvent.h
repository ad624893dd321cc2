#pragma once
#include <deque>

#include "framework/ui/UIDragEventHandler.h"

/// Tells when a drag ends as a swipe: fast enough that at this speed the finger would cross a share of the screen's
/// width within `CheckTime`.
class UISwipeEvent : public Object {
public:
  float CheckTime = 0.1f;  ///< The last seconds of a drag that count, of game time.

  void Initialize(Handle<UIDragEventHandler> drag, float minScreenShare = 0.2f);
  /// Its direction, of length 1.
  Observable<Vec2>& OnSwipe() { return _subjectSwipe; }

private:
  struct DragLog {
    Vec2 Move{0, 0};
    float Time = 0;
  };
  void Follow();
  void Finish(float threshold);

  std::deque<DragLog> _dragList;  // what counts, a frame each
  bool _dragging = false;
  Vec2 _position{0, 0}, _oldPosition{0, 0};
  Subject<Vec2> _subjectSwipe;
};

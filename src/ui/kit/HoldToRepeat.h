#pragma once
#include <algorithm>
#include <functional>
#include <utility>

#include "engine/core/FrameLoop.h"
#include "engine/core/Subject.h"
#include "engine/core/Time.h"
#include "framework/ui/EventTriggerHandler.h"

/// For a button that goes on by itself while it is held: it begins when the button goes down, stops when the finger
/// slides off, and ends when that comes up. An eye can follow the first steps and stop in time; they get quicker for
/// whoever wants many.
class HoldToRepeat {
public:
  /// Lets the touches of a button begin, stop and end it. `onEnd` follows where a step has succeeded.
  void Follow(
      EventTriggerHandler& touch, const Object* owner, float shortestPause, std::function<bool()> step,
      std::function<void()> onEnd = [] {}) {
    touch.OnEventDown().Subscribe(
        owner, [=, this, step = std::move(step)](const PointerEvent&) { Begin(owner, shortestPause, step); });
    touch.OnEventExit().Subscribe(owner, [this](const PointerEvent&) { Stop(); });
    touch.OnEventUp().Subscribe(owner, [this, onEnd = std::move(onEnd)](const PointerEvent&) {
      if (End() > 0) onEnd();
    });
  }
  /// `step` answers whether it succeeded, and so whether another may follow. In the end there are `shortestPause`
  /// seconds between two.
  void Begin(const Object* owner, float shortestPause, std::function<bool()> step) {
    End();
    const double start = Time::Now(Clock::Real) + SecondsBefore;
    _timer = EveryFrame().Subscribe(
        owner, [this, shortestPause, step = std::move(step), pause = FirstPause, due = start + FirstPause]() mutable {
          const double now = Time::Now(Clock::Real);
          if (now < due) return;
          pause = std::max(pause * Quickening, shortestPause);
          due = std::max(due + pause, now);
          _isRepeating = true;
          step() ? void(++_stepCount) : Stop();
        });
  }
  void Stop() { _timer.Dispose(); }
  /// Answers how many steps have succeeded.
  int32_t End() {
    Stop();
    _isRepeating = false;
    return std::exchange(_stepCount, 0);
  }
  /// Until its end also when a step has failed or the finger has been elsewhere: a click that comes then belongs to the
  /// hold.
  bool IsRepeating() const { return _isRepeating; }

private:
  static constexpr float SecondsBefore = 0.3f, FirstPause = 0.35f, Quickening = 0.95f;

  Subscription _timer;
  int32_t _stepCount = 0;
  bool _isRepeating = false;
};

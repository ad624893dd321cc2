#pragma once
#include <functional>
#include <utility>

#include "engine/core/Subject.h"
#include "engine/core/Waits.h"

/// For a button that goes on by itself while it is held: it begins when the button goes down, and ends when it comes up
/// or the finger slides off.
class HoldToRepeat {
public:
  /// `step` answers whether it succeeded, and so whether another may follow.
  void Begin(const Object* owner, float period, std::function<bool()> step) {
    End();
    _timer = Timer(SecondsBefore, Clock::Real).Subscribe(owner, [this, owner, period, step = std::move(step)] {
      _timer = Interval(period, Clock::Real).Subscribe(owner, [this, step](int64_t) {
        _isRepeating = true;
        step() ? void(++_stepCount) : _timer.Dispose();
      });
    });
  }
  /// Answers how many steps have succeeded.
  int32_t End() {
    _timer.Dispose();
    _isRepeating = false;
    return std::exchange(_stepCount, 0);
  }
  /// Until its end also when a step has failed: a click that comes then belongs to the hold.
  bool IsRepeating() const { return _isRepeating; }

private:
  static constexpr float SecondsBefore = 0.3f;

  Subscription _timer;
  int32_t _stepCount = 0;
  bool _isRepeating = false;
};

#pragma once
#include <functional>
#include <utility>

#include "engine/core/Subject.h"
#include "engine/core/Waits.h"

/// For a button that goes on by itself while it is held: it begins when the button goes down, and ends when it comes up
/// or the finger slides off.
class HoldToRepeat {
public:
  /// `step` answers whether another may follow.
  void Begin(const Object* owner, float period, std::function<bool()> step) {
    End();
    _timer = Timer(SecondsBefore, Clock::Real).Subscribe(owner, [this, owner, period, step = std::move(step)] {
      _timer = Interval(period, Clock::Real).Subscribe(owner, [this, step](int64_t) {
        _isRepeating = true;
        if (!step()) _timer.Dispose();
      });
    });
  }
  /// Tells whether it had begun to repeat.
  bool End() {
    _timer.Dispose();
    return std::exchange(_isRepeating, false);
  }
  bool IsRepeating() const { return _isRepeating; }

private:
  static constexpr float SecondsBefore = 0.3f;

  Subscription _timer;
  bool _isRepeating = false;
};

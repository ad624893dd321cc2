#include "framework/time/CountDownTimer.h"

#include "engine/core/Waits.h"

void CountDownTimer::StartBySeconds(int32_t seconds) {
  _value = seconds;
  _ticks = Interval(1, Clock::Game, true).Subscribe(this, [this, seconds](int64_t tick) {
    auto rest = int32_t(seconds - tick);
    if (rest > 0) {
      _value = rest;
      if (!_isCompleted) _subject.Send(rest);
      return;
    }
    _ticks.Dispose();
    if (std::exchange(_isCompleted, true)) return;
    Ref keep(this);  // whoever hears of the end may let go of the timer
    _subject.Close();
    _subjectCompleted.Send();
  });
}

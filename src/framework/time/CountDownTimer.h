#pragma once
#include "engine/core/Subject.h"

/// Counts whole seconds of game time down to 1. It serves one countdown that runs to its end; until then it can be
/// started anew.
class CountDownTimer : public Object {
public:
  int32_t Value() const { return _value; }
  /// The seconds left, at once and then each second. Who awaits the next one when the countdown ends goes on as
  /// cancelled.
  Observable<int32_t>& OnCountDown() { return _subject; }

  void StartBySeconds(int32_t seconds);
  void Dispose() { _ticks.Dispose(); }

private:
  int32_t _value = 0;
  Subject<int32_t> _subject;
  Subscription _ticks;
};

/// Calls the handler with the seconds left, at once and then every `interval` seconds, one less each time, down to 0.
Link CountDown(double seconds, float interval, const Object* owner, std::function<void(int32_t)> handler);

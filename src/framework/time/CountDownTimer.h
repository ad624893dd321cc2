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
  /// Once, when no second is left; `OnCountDown` is silent from then on.
  Observable<>& OnCompleted() { return _subjectCompleted; }

  void StartBySeconds(int32_t seconds);
  void Dispose() { _ticks.Dispose(); }

private:
  int32_t _value = 0;
  Subject<int32_t> _subject;
  Subject<> _subjectCompleted;
  bool _isCompleted = false;
  Subscription _ticks;
};

/*
 * Works out the points from the stamp at each tick rather than adding them up, so late ticks lose
 * nothing. The tick after the pool is full sends 0 and ends the ticking.
 */
#include "ui/kit/recovery/PointRecoveryTimer.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "framework/time/UnixTime.h"

void PointRecoveryTimer::UpdatePoint(int32_t point, int64_t stampTime) {
  Dispose();
  _lastPoint = point;
  _currentPoint.Set(point);
  _stampTime = stampTime;
  if (point >= _maxPoint) return _subjectTimeSec.Send(0);
  _ticks = Interval(1, Clock::Real, true).Subscribe(this, [this](int64_t) { Tick(); });
}

void PointRecoveryTimer::Tick() {
  if (_currentPoint.Get() >= _maxPoint) {
    _subjectTimeSec.Send(0);
    return Dispose();
  }
  const int64_t elapsed = UnixTime::Now() - _stampTime;  // by the one clock that goes on while the device sleeps
  const int64_t steps = _targetTimeSecond > 0 ? std::max<int64_t>(elapsed / _targetTimeSecond, 0) : 0;
  // At 300 seconds a point, 650 elapsed give 2 steps and leave 900 - 650 = 250.
  _subjectTimeSec.Send(int32_t(_targetTimeSecond * (steps + 1) - elapsed));
  _currentPoint.Set(int32_t(std::clamp<int64_t>(_lastPoint + steps, 0, _maxPoint)));
}

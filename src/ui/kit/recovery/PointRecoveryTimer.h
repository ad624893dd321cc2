#pragma once
#include "engine/core/Subject.h"

/// Counts for the screen how a pool of points fills up. It changes nothing of the pool.
class PointRecoveryTimer : public Object {
public:
  PointRecoveryTimer(int32_t maxPoint, int32_t secondsPerPoint)
      : _maxPoint(maxPoint), _targetTimeSecond(secondsPerPoint) {}

  const Reactive<int32_t>& CurrentPoint() const { return _currentPoint; }
  /// Each second, how long the next point takes; 0 when the pool is full.
  Observable<int32_t>& OnRemainTimeBySec() { return _subjectTimeSec; }
  /// Counts from the next `UpdatePoint` on.
  void SetMaxPoint(int32_t maxPoint) { _maxPoint = maxPoint; }
  /// Begins anew from the points that the pool had at this Unix time.
  void UpdatePoint(int32_t point, int64_t stampTime);
  void Dispose() { _ticks.Dispose(); }

private:
  void Tick();

  Reactive<int32_t> _currentPoint;
  Subject<int32_t> _subjectTimeSec;
  int32_t _maxPoint, _targetTimeSecond, _lastPoint = 0;
  int64_t _stampTime = 0;
  Subscription _ticks;
};

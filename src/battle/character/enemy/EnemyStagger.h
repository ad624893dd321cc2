#pragma once

/// The moments for which hits hold a monster. Each one that follows soon after another is shorter.
class EnemyStagger {
public:
  bool IsStopped() const { return _isStoped; }
  /// The seconds for which a hit of this strength holds it now; `resist` is in thousandths.
  float LengthOf(float stopTime, int32_t resist) const;
  void Begin(float length);
  void End() { _isStoped = false; }
  /// True in the frame in which it is free again.
  bool Step(float seconds);

private:
  bool _isStoped = false;
  float _curTimeForStopByDamage = 0, _stopDamageTargetTime = 0;
  float _reduceStopByDamageRate = 0, _untilReset = 0;
};

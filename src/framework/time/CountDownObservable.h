#pragma once
#include "engine/core/Subject.h"

/// A stream of the seconds left, in game time: at once and then after each interval, one less each time, down to 0.
/// Each subscriber has a countdown of its own.
class CountDownObservable {
public:
  CountDownObservable(double seconds, float interval) : _seconds(seconds), _interval(interval) {}

  Link Subscribe(const Object* owner, std::function<void(int32_t rest)> handler) const;

private:
  double _seconds;
  float _interval;
};

#pragma once
#include <cmath>

#include "engine/core/Vector.h"

/// A throw from one point to another that takes a given time. It goes on falling beyond its target.
class Parabola {
public:
  Parabola() = default;
  /// Gravity pulls down, whatever its sign.
  Parabola(Vec3 start, Vec3 target, float gravity, float time)
      : _start(start), _gravity(std::abs(gravity)), _time(time) {
    if (time > 0) _velocity = (target - start) / time + Up * (0.5f * _gravity * time);
  }

  /// Goes on by these seconds.
  Vec3 Sample(float delta) {
    _clock += delta;
    return _start + _velocity * _clock - Up * (0.5f * _gravity * _clock * _clock);
  }
  /// 1 at the target.
  float Rate() const { return _time > 0 ? _clock / _time : 0; }

private:
  Vec3 _start{0}, _velocity{0};
  float _gravity = 0, _time = 0, _clock = 0;
};

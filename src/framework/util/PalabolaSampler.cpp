/*
 * Works out the start speeds from the time of flight, then places the thing by the time passed.
 */
#include "framework/util/PalabolaSampler.h"

#include <cmath>

PalabolaSampler::PalabolaSampler(Vec3 from, Vec3 to, float gravity, float seconds)
    : _gravity(-std::abs(gravity)), _from(from), _targetTime(seconds) {
  constexpr float diagonal = 0.70710677f;  // sine and cosine of the angle of throw, which cancel but for their rounding
  Vec3 way(to.x - from.x, 0, to.z - from.z);
  float length = Distance(way, Vec3(0));
  _speed = length / (seconds * diagonal) * diagonal;
  // The lift that makes up for the fall and the difference in height: gravity 10, 2 seconds and
  // equal heights give 10, and 10 * 2 - 5 * 4 = 0.
  _lift = -((from.y - to.y) + ((_gravity * 0.5f) * seconds) * seconds) / (seconds * diagonal) * diagonal;
  _forward = Normalize(way);
}

Vec3 PalabolaSampler::Sample(float delta) {
  _time += delta;
  return PlaceAt(_time);
}

Vec3 PalabolaSampler::PlaceAt(float time) const {
  auto height = float(double(_gravity) * 0.5 * time * time + double(_lift * time));
  return _from + Up * height + _forward * (_speed * time);
}

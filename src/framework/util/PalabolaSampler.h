#pragma once
#include "engine/core/Vector.h"

/// The flight of something thrown: it reaches its target after a given time, whatever the gravity.
class PalabolaSampler {
public:
  PalabolaSampler(Vec3 from, Vec3 to, float gravity, float seconds);

  /// Goes on by `delta` seconds and tells the place there.
  Vec3 Sample(float delta);
  /// The place at a part of the way, 0 to 1; the flight itself stays where it is.
  Vec3 SampleByProgress(float progress) const { return PlaceAt(_targetTime * progress); }
  /// The part of the time that is over.
  float Rate() const { return _targetTime > 0 ? _time / _targetTime : 0; }

private:
  Vec3 PlaceAt(float time) const;

  float _speed, _lift;  // over the ground, and upwards at the start
  float _gravity;       // never positive
  Vec3 _from, _forward;
  float _targetTime, _time = 0;
};

#pragma once
#include "engine/core/Object.h"
#include "engine/core/Random.h"

/// A generator that several may share and that knows its seed: whoever starts one with the same seed draws the same.
class SeedRandom : public Object {
public:
  SeedRandom() { ResetByTime(); }
  explicit SeedRandom(int32_t seed) { Reset(seed); }

  int32_t Seed() const { return _seed; }
  void Reset(int32_t seed) {
    _seed = seed;
    _random.Reset(seed);
  }
  void ResetByTime();

  int32_t Range(int32_t min, int32_t max) { return _random.Range(min, max); }
  float Range(float min, float max) { return _random.Range(min, max); }
  /// A number that can be the seed of another generator.
  int32_t RandomForSeedIndex() { return _random.Next(); }

private:
  int32_t _seed = 0;
  Random _random{0};
};

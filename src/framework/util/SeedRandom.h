#pragma once
#include "engine/core/Random.h"
#include "framework/util/IRandom.h"

/// A generator that knows its seed: whoever starts one with the same seed draws the same.
class SeedRandom final : public IRandom {
public:
  SeedRandom() { ResetByTime(); }
  explicit SeedRandom(int32_t seed) { Reset(seed); }

  int32_t Seed() const { return _seed; }
  void Reset(int32_t seed) override {
    _seed = seed;
    _random.Reset(seed);
  }
  void ResetByTime();

  int32_t Range(int32_t min, int32_t max) override { return _random.Range(min, max); }
  float Range(float min, float max) override { return _random.Range(min, max); }
  int32_t RandomForSeedIndex() override { return _random.Next(); }

private:
  int32_t _seed = 0;
  Random _random{0};
};

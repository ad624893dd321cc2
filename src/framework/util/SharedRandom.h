#pragma once
#include "engine/core/Random.h"
#include "engine/core/Ref.h"
#include "framework/util/IRandom.h"
#include "framework/util/SeedRandom.h"

/// `Random::Shared()` for whoever takes a source and needs no seed. It costs nothing to get, and two callers in the
/// same instant still draw different numbers.
class SharedRandom final : public IRandom {
public:
  static const Ref<IRandom>& Instance() {
    static const Ref<IRandom> instance = New<SharedRandom>();
    return instance;
  }
  /// A source of its own for a seed; the shared one for 0, which means "no seed".
  static Ref<IRandom> OrSeeded(int32_t seed) { return seed == 0 ? Instance() : Ref<IRandom>(New<SeedRandom>(seed)); }

  void Reset(int32_t seed) override { Random::Shared().Reset(seed); }
  int32_t Range(int32_t min, int32_t max) override { return Random::Shared().Range(min, max); }
  float Range(float min, float max) override { return Random::Shared().Range(min, max); }
  int32_t RandomForSeedIndex() override { return Random::Shared().Next(); }
};

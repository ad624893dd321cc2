#pragma once
#include "engine/core/Object.h"

/// A source of random numbers that several may share.
class IRandom : public Object {
public:
  virtual void Reset(int32_t seed) = 0;
  /// From `min` to `max` - 1; `min` where both are equal. Ends in the wrong order are reported and swapped.
  virtual int32_t Range(int32_t min, int32_t max) = 0;
  /// From `min` to `max`, both included.
  virtual float Range(float min, float max) = 0;
  /// A number that can be the seed of another source.
  virtual int32_t RandomForSeedIndex() = 0;
};

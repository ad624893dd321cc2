#pragma once
#include <cstdint>

#include "engine/core/Vector.h"

/// What hits a fighter.
struct Blow {
  int32_t Damage = 0;
  bool IsCritical = false;
  Vec3 From{0, 0, 0};  ///< Where it comes from: whom it hits is pushed away from there.
  float Push = 0;      ///< Speed that it gives, in units a second.
};

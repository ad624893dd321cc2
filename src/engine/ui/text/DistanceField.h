#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Vector.h"

class Outline;

/// A shape as distances to its edge, one byte a texel: it can be drawn sharp at any size, with an outline or a soft
/// shadow up to `Outside` texels wide. A texel's value is (Outside + distance inwards) / (Outside + Inside).
struct DistanceField {
  static constexpr float Outside = 14, Inside = 4, Range = Outside + Inside, Edge = Outside / Range;

  int Width = 0, Height = 0;
  Vec2 Min{0, 0};               ///< Where the lower left texel's corner lies in the outline's space.
  std::vector<uint8_t> Texels;  ///< Rows from below.

  static DistanceField Make(const Outline& outline);
};

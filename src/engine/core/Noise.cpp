/*
 * Computes gradient noise: the four corners of a point's grid cell each add a share, blended
 * across and then up. A hash of the corner's coordinates picks its direction, so there is no table
 * or state. At whole coordinates the result is 0.5.
 */
#include "engine/core/Noise.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

/// How much one corner of the grid adds at a distance from it.
float Corner(int32_t cornerX, int32_t cornerY, float x, float y) {
  uint32_t hash = uint32_t(cornerX) * 0x9E3779B1u ^ uint32_t(cornerY) * 0x85EBCA77u;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  hash ^= hash >> 13;
  const float a = hash & 1 ? x : -x, b = hash & 2 ? y : -y;
  // Diagonals have length √2, so the axis directions are stretched to match.
  return hash & 4 ? a + b : (hash & 8 ? a : b) * 1.41421356f;
}

// Slope and curvature are 0 at both ends, so neighbouring cells join without a seam.
float Smooth(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float PerlinNoise(float x, float y) {
  const float left = std::floor(x), low = std::floor(y);
  const auto cornerX = int32_t(left), cornerY = int32_t(low);
  const float u = x - left, v = y - low, across = Smooth(u), up = Smooth(v);
  const float below = std::lerp(Corner(cornerX, cornerY, u, v), Corner(cornerX + 1, cornerY, u - 1, v), across);
  const float above =
      std::lerp(Corner(cornerX, cornerY + 1, u, v - 1), Corner(cornerX + 1, cornerY + 1, u - 1, v - 1), across);
  return std::clamp(0.5f + std::lerp(below, above, up) * 0.5f, 0.f, 1.f);
}

#pragma once
#include <cstdint>
#include <vector>

struct MathUtility {
  /// `t` within 0 … length - 1, as on a ring; `t` itself for a length of 0.
  static int32_t Repeat(int32_t t, int32_t length) { return length == 0 ? t : (t % length + length) % length; }
  /// The decimal digits, the highest first; none for 0. A negative number throws.
  static std::vector<int32_t> SplitDigits(int32_t number);
};

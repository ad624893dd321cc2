#pragma once
#include <array>
#include <cstdint>
#include <utility>

/// Draws numbers. A generator made with a seed gives the same sequence on every device and in every build, so players
/// who share a seed see the same rooms and offers; there the order of the draws counts as much as the seed. Everything
/// else draws from `Shared()`, which starts differently in each run unless somebody resets it.
class Random {
public:
  Random();
  explicit Random(int32_t seed) { Reset(seed); }
  static Random& Shared();

  void Reset(int32_t seed);

  /// From 0 to 2147483646.
  int32_t Next();
  /// From `min` to `max` - 1; `min` where both are equal. Ends in the wrong order are reported and swapped.
  int32_t Range(int32_t min, int32_t max);
  /// From `min` to `max`, both included.
  float Range(float min, float max);
  /// Whether a chance in thousandths comes true. The draw goes from 0 to 1000, both included.
  bool Chance(int32_t thousandths) { return thousandths >= Range(0, 1001); }

  /// Puts a list into random order; each order is as likely as any other.
  template <class Items>
  void Shuffle(Items&& items) {
    for (auto i = int32_t(items.size()) - 1; i > 0; --i) {
      int32_t other = Range(0, i + 1);
      if (other != i) std::swap(items[i], items[other]);
    }
  }

private:
  double Fraction();

  std::array<int32_t, 56> _state;
  int32_t _first, _second;
};

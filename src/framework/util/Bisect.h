#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

/// Finds places in a sorted list, from `low` on. A `low` behind the end is the answer itself.
struct Bisect {
  /// Behind the last element that isn't greater than the item.
  template <class T>
  static int32_t BisectRight(const std::vector<T>& sorted, const T& item, int32_t low) {
    return Search(sorted, low, [&](auto first) { return std::upper_bound(first, sorted.end(), item); });
  }
  /// The first element that isn't less than the item.
  template <class T>
  static int32_t BisectLeft(const std::vector<T>& sorted, const T& item, int32_t low) {
    return Search(sorted, low, [&](auto first) { return std::lower_bound(first, sorted.end(), item); });
  }

private:
  template <class T, class Find>
  static int32_t Search(const std::vector<T>& sorted, int32_t low, Find find) {
    if (low < 0) throw std::invalid_argument("low must upper than zero : " + std::to_string(low));
    if (low >= int32_t(sorted.size())) return low;
    return int32_t(find(sorted.begin() + low) - sorted.begin());
  }
};

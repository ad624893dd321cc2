#pragma once
#include <numeric>

#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "framework/util/Bisect.h"
#include "framework/util/SeedRandom.h"

/// Picks items with a chance that goes by their weights. One of weight 0 is never picked.
template <class T>
class WeightedChoice {
public:
  using Entry = std::pair<T, int32_t>;

  explicit WeightedChoice(Ref<SeedRandom> random = New<SeedRandom>()) : _random(std::move(random)) {}
  void SetRandom(Ref<SeedRandom> random) { _random = std::move(random); }

  /// An item that is there already is reported and keeps its weight.
  void Add(const T& item, int32_t weight) {
    if (_weights.Add(item, weight)) return;
    if constexpr (requires { std::to_string(item); }) {
      LogError("same key : " + std::to_string(item));
    } else if constexpr (std::convertible_to<T, std::string>) {
      LogError("same key : " + std::string(item));
    } else {
      LogError("same key : an item that was added before");
    }
  }
  void UpdateWeight(const T& item, int32_t weight) {
    if (int32_t* old = _weights.Find(item)) *old = weight;
  }
  void Remove(const T& item) { _weights.Remove(item); }

  int32_t Count() const { return _weights.Count(); }
  bool Any() const { return !_weights.empty(); }
  const Map<T, int32_t>& Data() const { return _weights; }
  int32_t Sum() const {
    int64_t sum = 0;
    for (auto& [item, weight] : _weights) sum += weight;
    if (sum > INT32_MAX) throw std::overflow_error("the weights are too large");
    return int32_t(sum);
  }

  /// Throws `std::out_of_range` where nothing can be picked: ask `Any` first.
  Entry Choice() const {
    std::vector<int32_t> sums;
    std::vector<Entry> entries;
    int32_t total = 0;
    for (auto& [item, weight] : _weights) {
      sums.push_back(total += weight);
      entries.emplace_back(item, weight);
    }
    auto target = int32_t(_random->Range(0.0f, 1.0f) * float(total));
    // Rounding may carry the draw past the last sum; it then means the last item that can be picked at all.
    if (total > 0) target = std::min(target, total - 1);
    return entries.at(size_t(Bisect::BisectRight(sums, target, 0)));
  }
  Entry RemoveChoice() {
    Entry choice = Choice();
    Remove(choice.first);
    return choice;
  }

private:
  Ref<SeedRandom> _random;
  Map<T, int32_t> _weights;
};

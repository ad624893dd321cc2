#pragma once
#include <functional>
#include <utility>

#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Log.h"
#include "engine/core/Ref.h"
#include "framework/util/Bisect.h"
#include "framework/util/SeedRandom.h"

/// Picks items with a chance that goes by their weights. One of weight 0 is never picked. Items are anything that can
/// be compared for equality: numbers, texts, pairs, references.
template <class T>
class WeightedChoice {
public:
  using Entry = std::pair<T, int32_t>;

  /// Without a source it makes one of its own.
  explicit WeightedChoice(Ref<IRandom> random = nullptr) { SetRandom(std::move(random)); }
  void SetRandom(Ref<IRandom> random) { _random = random ? std::move(random) : Ref<IRandom>(New<SeedRandom>()); }

  /// An item that is there already is reported and keeps its weight.
  void Add(const T& item, int32_t weight) {
    if (Find(item) != _entries.end()) return LogError(SameKey(item));
    _entries.emplace_back(item, weight);
  }
  /// Here an item that is there already throws `std::invalid_argument`.
  void Add(const Entry& entry) {
    if (Find(entry.first) != _entries.end()) throw std::invalid_argument(SameKey(entry.first));
    _entries.push_back(entry);
  }
  void UpdateWeight(const T& item, int32_t weight) {
    if (auto entry = Find(item); entry != _entries.end()) entry->second = weight;
  }
  void Remove(const T& item) {
    if (auto entry = Find(item); entry != _entries.end()) _entries.erase(entry);
  }

  int32_t Count() const { return int32_t(_entries.size()); }
  bool Any() const { return !_entries.empty(); }
  /// In the order in which they were added.
  const std::vector<Entry>& Data() const { return _entries; }
  int32_t Sum() const {
    int64_t sum = 0;
    for (auto& [item, weight] : _entries) sum += weight;
    if (!std::in_range<int32_t>(sum)) throw std::overflow_error("the weights are too large");
    return int32_t(sum);
  }

  /// Throws `std::out_of_range` where nothing can be picked: ask `Any` first.
  Entry Choice() const {
    std::vector<int32_t> sums;
    int32_t total = 0;
    for (auto& [item, weight] : _entries) sums.push_back(total += weight);
    auto target = int64_t(_random->Range(0.0f, 1.0f) * float(total));
    // Rounding may carry the draw past the last sum; it then means the last item that can be picked at all.
    if (total > 0) target = std::min<int64_t>(target, total - 1);
    return _entries.at(size_t(Bisect::BisectRight(sums, int32_t(target), 0)));
  }
  Entry RemoveChoice() {
    Entry choice = Choice();
    Remove(choice.first);
    return choice;
  }

private:
  auto Find(const T& item) {
    return std::ranges::find_if(_entries, [&](const Entry& entry) { return entry.first == item; });
  }

  static std::string SameKey(const T& item) {
    if constexpr (std::is_arithmetic_v<T>) {
      return "same key : " + std::to_string(item);
    } else if constexpr (std::convertible_to<T, std::string>) {
      return "same key : " + std::string(item);
    } else if constexpr (NamedEnum<T>) {
      return "same key : " + ToText(item);
    } else {
      return "same key : an item that was added before";
    }
  }

  Ref<IRandom> _random;
  std::vector<Entry> _entries;
};

/// The same pick with the same single draw, straight from a list of references such as the rows of a table. Null, and
/// nothing is drawn, where none has a weight.
template <class T, class WeightOf>
Ref<T> PickByWeight(const List<Ref<T>>& items, WeightOf weightOf, IRandom& random) {
  int32_t total = 0;
  for (auto& item : items.Items()) total += std::invoke(weightOf, *item);
  if (total <= 0) return nullptr;

  int64_t rest = std::min<int64_t>(int64_t(random.Range(0.0f, 1.0f) * float(total)), total - 1);
  for (auto& item : items.Items()) {
    rest -= std::invoke(weightOf, *item);
    if (rest < 0) return item;
  }
  return nullptr;
}

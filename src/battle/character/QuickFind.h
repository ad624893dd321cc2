#pragma once
#include <optional>
#include <typeinfo>
#include <vector>

#include "engine/scene/Node.h"

/// `node.Get<T>()` for what runs at every contact: it asks only once for each class of component whether that is a `T`.
template <class T>
T* QuickFind(const Node& node) {
  struct Known {
    const std::type_info* Class;
    std::optional<std::ptrdiff_t> Offset;  // of its `T`
  };
  static std::vector<Known> classes;

  for (const auto& owned : node.Components()) {
    Component& component = *owned;
    auto* start = reinterpret_cast<char*>(&component);
    const std::type_info* type = &typeid(component);
    size_t place = 0;
    while (place < classes.size() && classes[place].Class != type) ++place;
    if (place == classes.size()) {
      auto* match = reinterpret_cast<char*>(dynamic_cast<T*>(&component));
      classes.push_back({type, match ? std::optional(match - start) : std::nullopt});
    }
    if (auto offset = classes[place].Offset) return reinterpret_cast<T*>(start + *offset);
  }
  return nullptr;
}

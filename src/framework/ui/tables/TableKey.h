#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

/// The entries of a colour or sprite table by their keys, from those by the names that its file gives them: enum
/// members by name, numbers in digits. One whose name is no key is reported and left out. Null stays null.
template <class K, class V>
Map<K, V> ByTableKey(std::string_view table, const Map<std::string, V>& named) {
  if (!named) return nullptr;
  Map<K, V> entries;
  for (auto& [name, value] : named) {
    if (K key{}; SetFromText(&key, TypeOf<K>(), name)) {
      entries.Set(key, value);
    } else {
      LogError(std::string(table) + ": \"" + name + "\" is no key of this table");
    }
  }
  return entries;
}

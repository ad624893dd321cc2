#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"

/// Entities by their key.
template <class K, class V>
class IKeyValueRepository : public Object {
public:
  /// The repository's own map, in the order of the first addition of each key.
  virtual const Map<K, V>& GetAll() const = 0;
  /// A list of its own.
  virtual List<V> GetList() const = 0;
  virtual K ToKey(const V& entity) const = 0;
  virtual void Clear() = 0;
  /// Replaces the entity with the same key.
  virtual void Add(const V& entity) = 0;
  virtual V GetOrDefault(const K& key, V absent) const = 0;

  /// These instead of all it has; null leaves none.
  void SetAll(const List<V>& entities) {
    Clear();
    if (!entities) return;
    for (auto& entity : entities) Add(entity);
  }
};

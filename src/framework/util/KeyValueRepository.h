#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"

/// Entities by their key, in memory. A derived class tells the key of an entity.
template <class K, class V>
class KeyValueRepository : public Object {
public:
  virtual K ToKey(const V& entity) const = 0;

  /// The repository's own map, in the order of the first addition of each key.
  const Map<K, V>& GetAll() const { return _dictionary; }
  List<V> GetList() const {
    List<V> list;
    for (auto& [key, entity] : _dictionary) list.Add(entity);
    return list;
  }
  V GetOrDefault(const K& key, V absent = {}) const { return _dictionary.Get(key, std::move(absent)); }

  /// Replaces the entity with the same key.
  void Add(const V& entity) { _dictionary.Set(ToKey(entity), entity); }
  void Clear() { _dictionary.Clear(); }
  /// Null leaves none.
  void SetAll(const List<V>& entities) {
    const List<V> others = entities ? entities.Copy() : List<V>();  // they may come from here
    Clear();
    for (auto& entity : others) Add(entity);
  }

private:
  Map<K, V> _dictionary;
};

#pragma once
#include "framework/util/IKeyValueRepository.h"

/// Entities by their key, in memory. A derived class tells the key of an entity.
template <class K, class V>
class KeyValueRepositoryOnMemory : public IKeyValueRepository<K, V> {
public:
  const Map<K, V>& GetAll() const override { return _dictionary; }
  List<V> GetList() const override {
    List<V> list;
    for (auto& [key, entity] : _dictionary) list.Add(entity);
    return list;
  }
  void Clear() override { _dictionary.Clear(); }
  void Add(const V& entity) override { _dictionary.Set(this->ToKey(entity), entity); }
  V GetOrDefault(const K& key, V absent) const override { return _dictionary.Get(key, std::move(absent)); }

private:
  Map<K, V> _dictionary;
};

#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "engine/data/DataError.h"
#include "engine/data/MessagePack.h"
#include "framework/master/MasterLoader.h"

/// A read-only table of the game's data; T is its record class, K the type of its key:
///
///   struct WorldMaster : MasterBase<int32_t, WorldMaster> {
///     int32_t Id = 0, Group = 0;
///     FIELDS(Id, Group)
///   };
///   Ref<WorldMaster> world = WorldMaster::Get(3);
///   for (auto row : WorldMaster::By<&WorldMaster::Group>(2)) …
///
/// The file is read at the first use and kept until `MasterLoader::ClearCacheAll`. Where the device has none, the one
/// that came with the app counts. A damaged one, or none at all, is tried again at the next use; until then
/// `GetDictionary` is null and every look-up throws.
template <class K, class T>
struct MasterBase : Record {
  /// Null where the table can't be read. In the order of the file.
  static Map<K, Ref<T>> GetDictionary() {
    if (_generation != MasterLoader::Generation()) Load();
    return _cache;
  }
  /// Null where no row has this key, or the file gives none for it; lists leave such keys out.
  static Ref<T> Get(const K& key) { return GetOrDefault(key, nullptr); }
  static Ref<T> GetOrDefault(const K& key, Ref<T> absent) { return Table().Get(key, absent); }
  static List<Ref<T>> GetList() {
    static Index<int32_t> all;  // one group that holds every row
    return all.Find(0, [](const T&) { return 0; });
  }

  /// The rows in which a field has this value, in the order of the file; an empty list where there are none. Never
  /// change the list: it is the table's own.
  template <auto Field, class V>
  static List<Ref<T>> By(const V& value) {
    using Value = std::remove_cvref_t<decltype(std::declval<T>().*Field)>;
    static Index<Value> index;
    return index.Find(Value(value), [](const T& row) { return row.*Field; });
  }

  /// This table alone is read anew at its next use.
  static void ClearCache() { _generation = -1; }

private:
  /// Rows by some value of theirs, made at the first question after each load.
  template <class V>
  struct Index {
    Map<K, Ref<T>> source = nullptr;
    Map<V, List<Ref<T>>> groups;

    template <class ValueOf>
    List<Ref<T>> Find(const V& value, ValueOf valueOf) {
      if (Map<K, Ref<T>> table = Table(); table != source) {
        groups = {};
        for (auto& [key, row] : table) {
          if (row) groups.Ensure(valueOf(*row)).Add(row);
        }
        source = table;
      }
      List<Ref<T>>* found = groups.Find(value);
      return found ? *found : List<Ref<T>>();
    }
  };

  static Map<K, Ref<T>> Table() {
    Map<K, Ref<T>> table = GetDictionary();
    if (!table) throw DataError(std::string(TypeName<T>()) + " can't be read");
    return table;
  }

  static void Load() {
    _cache = nullptr;
    auto bytes = MasterLoader::LoadBytes(TypeName<T>());
    if (!bytes) bytes = MasterLoader::LoadShippedBytes(TypeName<T>());  // a full disk takes no copy
    if (!bytes) return;
    try {
      _cache = MessagePack::Read<Map<K, Ref<T>>>(*bytes);
      if (!_cache) throw DataError("the file holds no table");
      _generation = MasterLoader::Generation();
    } catch (const DataError& error) {
      MasterLoader::Report(TypeName<T>(), error.what());
    }
  }

  static inline Map<K, Ref<T>> _cache = nullptr;
  static inline int32_t _generation = -1;
};

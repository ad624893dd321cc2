#pragma once
#include <algorithm>
#include <functional>
#include <limits>
#include <type_traits>
#include <vector>

#include "engine/core/List.h"
#include "engine/data/JsonValue.h"

/// The records of one store in the order of their arrival, found by the field `KeyField`:
///
///   RecordList<UserTreasureEntity, &UserTreasureEntity::Uid> _entities;
///
/// Whether a store hands out its records or copies, and what marks it as changed, is the store's own business. A copy
/// of a record shares the lists inside it.
template <class Entity, auto KeyField>
class RecordList {
public:
  using Key = std::remove_cvref_t<std::invoke_result_t<decltype(KeyField), Entity&>>;
  using Records = List<Ref<Entity>>;

  static Ref<Entity> CopyOf(const Ref<Entity>& record) { return record ? New<Entity>(*record) : nullptr; }

  int32_t Count() const { return int32_t(_records.size()); }
  auto begin() const { return _records.begin(); }
  auto end() const { return _records.end(); }

  /// A new list of the records themselves.
  Records GetAll() const { return Records(_records); }
  Records GetCopies() const {
    std::vector<Ref<Entity>> copies = _records;
    for (auto& record : copies) record = CopyOf(record);
    return Records(std::move(copies));
  }

  /// The first record with this key, or null.
  Ref<Entity> Get(const Key& key) const {
    auto found = std::ranges::find_if(_records, HasKey(key));
    return found == _records.end() ? nullptr : *found;
  }
  Ref<Entity> GetCopy(const Key& key) const { return CopyOf(Get(key)); }

  /// Takes these records for its own. A null list changes nothing; holes in a damaged save are left out.
  void Load(const Records& records) {
    if (!records) return;
    _records = records.Items();
    std::erase(_records, Ref<Entity>());
  }
  void LoadCopies(const Records& records) {
    if (!records) return;
    Load(records);
    for (auto& record : _records) record = CopyOf(record);
  }

  /// In the place of the first record with its key, or at the end.
  void Set(Ref<Entity> record) {
    auto found = std::ranges::find_if(_records, HasKey(KeyOf(record)));
    if (found == _records.end()) return Append(std::move(record));
    *found = std::move(record);
  }
  /// At the end, after the records with its key have gone.
  void SetLast(Ref<Entity> record) {
    Remove(KeyOf(record));
    Append(std::move(record));
  }
  void Append(Ref<Entity> record) { _records.push_back(std::move(record)); }

  /// One more than the largest key; 1 in an empty store.
  Key NextKey() const {
    Key largest = 0;
    for (auto& record : _records) largest = std::max(largest, KeyOf(record));
    return largest + 1;
  }
  /// The same until the numbers run out at the top; from then on the lowest that no record has.
  Key FreeKey() const {
    Key key = NextKey();
    if (key != 0 && key != std::numeric_limits<Key>::max()) return key;
    for (key = 1; Get(key);) ++key;
    return key;
  }
  /// Gives the record the next key and appends it.
  Key Add(Ref<Entity> record) {
    Key key = std::invoke(KeyField, *record) = NextKey();
    Append(std::move(record));
    return key;
  }

  /// Every record with this key; tells how many there were.
  int32_t Remove(Key key) { return RemoveIf(HasKey(key)); }
  template <class Condition>
  int32_t RemoveIf(Condition condition) {
    return int32_t(std::erase_if(_records, condition));
  }
  void Clear() { _records.clear(); }

  /// The list of the records' cloud forms.
  JsonValue ToDB() const {
    JsonValue::List forms;
    forms.reserve(_records.size());
    for (auto& record : _records) forms.push_back(record->ToDic());
    return forms;
  }

private:
  static const Key& KeyOf(const Ref<Entity>& record) { return std::invoke(KeyField, *record); }
  static auto HasKey(const Key& key) {
    return [&key](const Ref<Entity>& record) { return KeyOf(record) == key; };
  }

  std::vector<Ref<Entity>> _records;
};

#pragma once
#include "engine/data/Json.h"
#include "framework/master/MasterBase.h"
#include "master/config/GlobalConfigMaster.h"

// Rows of a test's own, so that it doesn't rest on the game's balance. They stay until the next `Player` reads the
// tables anew, so add them after making it.

/// The table in a new map, so that its indices are made anew.
template <class T>
auto TableToChange() {
  auto before = T::GetDictionary();
  T::ClearCache();
  auto table = T::GetDictionary();
  table.Clear();
  for (auto& [key, row] : before) table.Set(key, row);
  return table;
}

/// Further rows, or others in the place of those with the same key. `keyOf` is the field that holds their keys.
template <class T, class KeyOf>
void AddRows(KeyOf keyOf, std::string_view json) {
  auto table = TableToChange<T>();
  for (auto& row : Json::Read<List<Ref<T>>>(json)) table.Set(std::invoke(keyOf, *row), row);
}
template <class T, class Key>
void AddRows(Key T::* keyOf, std::string_view json) {
  AddRows<T>([keyOf](T& row) { return row.*keyOf; }, json);
}

/// These rows instead of the game's.
template <class T, class KeyOf>
void ReplaceRows(KeyOf keyOf, std::string_view json) {
  TableToChange<T>().Clear();
  AddRows<T>([&](T& row) { return std::invoke(keyOf, row); }, json);
}
/// The same for a table with counted keys.
template <class T>
void ReplaceRows(std::string_view json) {
  int32_t count = 0;
  ReplaceRows<T>([&](T&) { return ++count; }, json);
}

/// An empty row, to be filled in before anything searches its table.
template <class T, class Key>
Ref<T> AddRow(const Key& key) {
  auto row = New<T>();
  TableToChange<T>().Set(key, row);
  return row;
}
/// The same for a table that is read as a list.
template <class T>
Ref<T> AddRow() {
  int32_t id = 90'000'000 + T::GetDictionary().Count();
  auto row = AddRow<T>(id);
  if constexpr (requires { row->id; }) row->id = id;
  return row;
}

inline void SetConfig(const std::string& key, double value) {
  auto row = AddRow<GlobalConfigMaster>(key);
  row->Key = key;
  row->ValueInt = int32_t(value);
  row->ValueFloat = float(value);
}

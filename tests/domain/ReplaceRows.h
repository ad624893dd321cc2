#pragma once
#include "engine/data/Json.h"
#include "framework/master/MasterBase.h"
#include "master/config/GlobalConfigMaster.h"

// What these put into the tables stays until the tables are loaded again.

/// Gives a table these rows instead of the game's; `keyOf` is the field that holds their keys.
template <class T, class KeyOf>
void ReplaceRows(KeyOf keyOf, std::string_view json) {
  T::ClearCache();
  auto table = T::GetDictionary();
  table.Clear();
  for (auto& row : Json::Read<List<Ref<T>>>(json)) table.Set(std::invoke(keyOf, *row), row);
}

/// The same for a table with counted keys.
template <class T>
void ReplaceRows(std::string_view json) {
  int32_t count = 0;
  ReplaceRows<T>([&](T&) { return ++count; }, json);
}

inline void ReplaceSetting(const std::string& key, int32_t value) {
  auto row = New<GlobalConfigMaster>();
  row->Key = key;
  row->ValueInt = value;
  GlobalConfigMaster::GetDictionary().Set(key, row);
}

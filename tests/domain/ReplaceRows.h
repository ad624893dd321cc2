#pragma once
#include "engine/data/Json.h"
#include "framework/master/MasterBase.h"

/// Gives a table with counted keys these rows instead of the game's, until the tables are loaded again.
template <class T>
void ReplaceRows(std::string_view json) {
  T::ClearCache();
  auto table = T::GetDictionary();
  table.Clear();
  for (auto& row : Json::Read<List<Ref<T>>>(json)) table.Set(table.Count() + 1, row);
}

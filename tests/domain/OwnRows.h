#pragma once
#include <initializer_list>

#include "master/MasterTable.h"
#include "master/Tables.h"
#include "master/config/GlobalConfigMaster.h"

// Lets a test put its own numbers into the game's tables, until the next `Player` reads them anew.

/// Replaces all rows of a table. Each is written as its values, in the order of the named fields.
template <auto Key,
          class Row = typename decltype([]<class K, class T>(K T::*) { return std::type_identity<T>(); }(Key))::type>
void UseRows(std::initializer_list<const char*> fields,
             std::initializer_list<std::initializer_list<const char*>> rows) {
  Row::ClearCache();
  auto table = Row::GetDictionary();
  table.Clear();
  for (auto& values : rows) {
    auto row = New<Row>();
    auto value = values.begin();
    for (const char* field : fields) {
      FieldPlace place = FindField(*row, field);
      if (!place.Value || !SetFromText(place.Value, *place.Type, *value++)) throw std::invalid_argument(field);
    }
    table.Set(*row.*Key, row);
  }
}

inline void UseSetting(const std::string& key, int32_t value) {
  auto row = New<GlobalConfigMaster>();
  row->Key = key;
  row->ValueInt = value;
  GlobalConfigMaster::GetDictionary().Set(key, row);
}

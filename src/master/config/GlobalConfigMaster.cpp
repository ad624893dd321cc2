#include "master/config/GlobalConfigMaster.h"

namespace {
const std::string& NameOf(E_GlobalConfig key) { return *MembersOf(key).NameOf(int32_t(key)); }

/// Null where there is none. Each hit of a battle asks for several, so the rows stand by number once the table is read.
const GlobalConfigMaster* ConfigRow(E_GlobalConfig key) {
  static Map<std::string, Ref<GlobalConfigMaster>> source = nullptr;
  static std::vector<Ref<GlobalConfigMaster>> rows;
  if (auto table = GlobalConfigMaster::GetDictionary(); !table || table != source) {
    auto& keys = MembersOf(key).All();
    rows.resize(size_t(keys.back().Value) + 1);
    for (auto& [name, number] : keys) rows[number] = GlobalConfigMaster::Get(name);
    source = table;
  }
  return rows.at(size_t(key)).get();
}
}  // namespace

int32_t GlobalConfigMaster::GetInt(const std::string& key, int32_t absent) {
  auto row = Get(key);
  return row ? row->ValueInt : absent;
}

float GlobalConfigMaster::GetFloat(const std::string& key, float absent) {
  auto row = Get(key);
  return row ? row->ValueFloat : absent;
}

std::string GlobalConfigMaster::GetString(const std::string& key, std::string_view absent) {
  auto row = Get(key);
  return row ? row->ValueString : std::string(absent);
}

int32_t GlobalConfigMaster::GetInt(E_GlobalConfig key, int32_t absent) {
  auto* row = ConfigRow(key);
  return row ? row->ValueInt : absent;
}

float GlobalConfigMaster::GetFloat(E_GlobalConfig key, float absent) {
  auto* row = ConfigRow(key);
  return row ? row->ValueFloat : absent;
}

std::string GlobalConfigMaster::GetString(E_GlobalConfig key, std::string_view absent) {
  return GetString(NameOf(key), absent);
}

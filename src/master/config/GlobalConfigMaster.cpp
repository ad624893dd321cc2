/*
 * Answers look-ups of tuning values from the loaded table and, where that lacks the row, from the
 * row shipped with the program. Look-ups by number go through an array that is refilled when the
 * table changes; those by name ask the table on each call. The forms with a default use that
 * default instead of the shipped row.
 */
#include "master/config/GlobalConfigMaster.h"

#include "master/ShippedRow.h"
#include "master/define/E_GlobalConfig.h"

namespace {
Ref<GlobalConfigMaster> ShippedSetting(const std::string& name) {
  auto row = ShippedRow<GlobalConfigMaster>(name);
  if (!row) throw DataError("there is no setting " + name);
  return row;
}

/// Each hit of a battle asks for several, so the rows stand by number once the table is read.
const GlobalConfigMaster& SettingOf(E_GlobalConfig key) {
  static Map<std::string, Ref<GlobalConfigMaster>> source = nullptr;
  static std::vector<Ref<GlobalConfigMaster>> rows;
  // The refill overwrites the row of each member, also with null, so a shipped row kept from
  // before cannot hide one in the new table.
  if (auto table = GlobalConfigMaster::GetDictionary(); !table || table != source) {
    auto& keys = MembersOf(key).All();
    // The last member must have the highest number, as it sets the size: 7 gives eight places, 0
    // to 7.
    rows.resize(size_t(keys.back().Value) + 1);
    for (auto& [name, number] : keys) rows[number] = GlobalConfigMaster::Get(name);
    // Set last: if the refill throws, the next call starts it again.
    source = table;
  }
  auto& row = rows.at(size_t(key));
  // Kept in the array, so the shipped row is looked up once per table.
  if (!row) row = ShippedSetting(ToText(key));
  return *row;
}

const GlobalConfigMaster& SettingOf(const std::string& name) {
  auto row = GlobalConfigMaster::Get(name);
  return row ? *row : *ShippedSetting(name);
}
}  // namespace

int32_t GlobalConfigMaster::GetInt(E_GlobalConfig key) { return SettingOf(key).ValueInt; }
float GlobalConfigMaster::GetFloat(E_GlobalConfig key) { return SettingOf(key).ValueFloat; }
std::string GlobalConfigMaster::GetString(E_GlobalConfig key) { return SettingOf(key).ValueString; }

int32_t GlobalConfigMaster::GetInt(const std::string& key) { return SettingOf(key).ValueInt; }
float GlobalConfigMaster::GetFloat(const std::string& key) { return SettingOf(key).ValueFloat; }

// A row that holds 0 gives 0; `absent` counts only where the row itself is missing.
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

#include "master/config/GlobalConfigMaster.h"

namespace {
const std::string& NameOf(E_GlobalConfig key) { return *MembersOf(key).NameOf(int32_t(key)); }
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

int32_t GlobalConfigMaster::GetInt(E_GlobalConfig key, int32_t absent) { return GetInt(NameOf(key), absent); }
float GlobalConfigMaster::GetFloat(E_GlobalConfig key, float absent) { return GetFloat(NameOf(key), absent); }
std::string GlobalConfigMaster::GetString(E_GlobalConfig key, std::string_view absent) {
  return GetString(NameOf(key), absent);
}

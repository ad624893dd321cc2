#pragma once
#include "framework/master/MasterBase.h"

enum class E_GlobalConfig : int32_t;

/// The tuning values. A row carries its value in three forms, and each caller reads the one it needs: nothing converts
/// between them. A missing table throws.
///
///   int32_t price = GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueGem);
struct GlobalConfigMaster : MasterBase<std::string, GlobalConfigMaster> {
  int32_t id = 0;
  std::string Key;
  std::string ValueString;
  int32_t ValueInt = 0;
  float ValueFloat = 0;
  FIELDS(id, Key, ValueString, ValueInt, ValueFloat)

  // Whatever is asked for without a default has a row: the build sees to it. Tables of an older game may lack it; then
  // the one that came with this program counts.
  static int32_t GetInt(E_GlobalConfig key);
  static float GetFloat(E_GlobalConfig key);
  static std::string GetString(E_GlobalConfig key);

  // The same by name. A setting that few ask for needs no member then, which would compile half of the game anew.
  static int32_t GetInt(const std::string& key);
  static float GetFloat(const std::string& key);

  // By names that are built, such as "EquipGradeColor_" with a grade, and of rows that may be missing. An empty text in
  // the row is an empty text, not the default.
  static int32_t GetInt(const std::string& key, int32_t absent);
  static float GetFloat(const std::string& key, float absent);
  static std::string GetString(const std::string& key, std::string_view absent);
};

/// The same look-ups under their second name.
using GlobalConfigMasterExtension = GlobalConfigMaster;

#pragma once
#include "framework/master/MasterBase.h"
#include "master/define/E_GlobalConfig.h"

/// The tuning values. A row carries its value in three forms, and each caller reads the one it needs: nothing converts
/// between them. Where a row is missing, the caller's default counts; a missing table throws.
///
///   int32_t price = GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueGem, 100);
struct GlobalConfigMaster : MasterBase<std::string, GlobalConfigMaster> {
  int32_t id = 0;
  std::string Key;
  std::string ValueString;
  int32_t ValueInt = 0;
  float ValueFloat = 0;
  FIELDS(id, Key, ValueString, ValueInt, ValueFloat)

  static int32_t GetInt(E_GlobalConfig key, int32_t absent);
  static float GetFloat(E_GlobalConfig key, float absent);
  /// An empty text in the row is an empty text, not the default.
  static std::string GetString(E_GlobalConfig key, std::string_view absent);

  // By names that are built, such as "EquipGradeColor_" with a grade.
  static int32_t GetInt(const std::string& key, int32_t absent);
  static float GetFloat(const std::string& key, float absent);
  static std::string GetString(const std::string& key, std::string_view absent);
};

/// The same look-ups under their second name.
using GlobalConfigMasterExtension = GlobalConfigMaster;

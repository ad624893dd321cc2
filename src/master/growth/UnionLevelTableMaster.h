#pragma once
#include "framework/master/MasterBase.h"

/// Level tables that follow a curve from `Min` at level 1 to `Max` at `MaxLevel`, and on beyond it.
struct UnionLevelTableMaster : MasterBase<std::string, UnionLevelTableMaster> {
  /// Table name: the name of an E_UnionTable, or a name that another table gives (such as
  /// `AscendStatusMaster::LevelTable`)
  std::string Key;
  int32_t MaxLevel = 0;  ///< Level at which the value reaches `Max`
  int32_t Min = 0;       ///< Value at level 1
  int32_t Max = 0;       ///< Value at `MaxLevel`
  float PowRate = 0;     ///< Exponent of the curve
  FIELDS(Key, MaxLevel, Min, Max, PowRate)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Level tables that follow a curve from `Min` at level 1 to `Max` at `MaxLevel`, and on beyond it.
struct UnionLevelTableMaster : MasterBase<std::string, UnionLevelTableMaster> {
  std::string Key;  ///< `E_UnionTable`, or a name that another table gives.
  int32_t MaxLevel = 0, Min = 0, Max = 0;
  float PowRate = 0;  ///< Exponent of the curve.
  FIELDS(Key, MaxLevel, Min, Max, PowRate)
};

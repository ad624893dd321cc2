#pragma once
#include "framework/master/MasterBase.h"

/// Level tables with a value for each level. Beyond the last level its value stays.
struct SimpleLevelTableMaster : MasterBase<int32_t, SimpleLevelTableMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Table id; the rows of one table share it
  int32_t Level = 0;
  int32_t Value = 0;    ///< Value at the level
  int32_t Custom1 = 0;  ///< Second value at the level, for readers that ask for it
  FIELDS(id, GroupKey, Level, Value, Custom1)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Level tables with a value for each level. Beyond the last level its value stays.
struct SimpleLevelTableMaster : MasterBase<int32_t, SimpleLevelTableMaster> {
  int32_t id = 0, GroupKey = 0, Level = 0, Value = 0;
  int32_t Custom1 = 0;  ///< A second value that some tables have.
  FIELDS(id, GroupKey, Level, Value, Custom1)
};

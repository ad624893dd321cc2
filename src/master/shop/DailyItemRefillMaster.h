#pragma once
#include "framework/master/MasterBase.h"

/// Items that are filled up once a day.
struct DailyItemRefillMaster : MasterBase<int32_t, DailyItemRefillMaster> {
  int32_t ItemId = 0;
  int32_t RefillCount = 0;  ///< Never beyond `LimitCount`.
  int32_t LimitCount = 0;
  FIELDS(ItemId, RefillCount, LimitCount)
};

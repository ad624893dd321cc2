#pragma once
#include "framework/master/MasterBase.h"

/// Items that are filled up once a day.
struct DailyItemRefillMaster : MasterBase<int32_t, DailyItemRefillMaster> {
  int32_t ItemId = 0;  ///< Item id of the refilled item; the dungeon panels look up their ticket by it
  /// Amount added once per day while the player holds fewer than `LimitCount`; below 1: no refill
  int32_t RefillCount = 0;
  int32_t LimitCount = 0;  ///< The refill stops at this count; the panels show the held count "/" `LimitCount`
  FIELDS(ItemId, RefillCount, LimitCount)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Event passes: a ladder of points with a free track and up to two paid ones. Times are Unix milliseconds.
struct EventPassMaster : MasterBase<int32_t, EventPassMaster> {
  int32_t Key = 0;
  std::string EventType;    ///< `E_EventPassType`.
  int32_t EventItemId = 0;  ///< The item that counts as points; 0 where other things count.
  int32_t PassItemId = 0;   ///< The items that the paid tracks leave with their owner; 0 for no second track.
  int64_t Start = 0, End = 0;
  int32_t ShopId = 0, Param1 = 0, PassItemId2 = 0, ShopId2 = 0;
  FIELDS(Key, EventType, EventItemId, PassItemId, Start, End, ShopId, Param1, PassItemId2, ShopId2)
};

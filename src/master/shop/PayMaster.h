#pragma once
#include "framework/master/MasterBase.h"

/// Prices of up to five items. The prices of successive levels form a group; beyond the last level its price stays.
struct PayMaster : MasterBase<int32_t, PayMaster> {
  int32_t id = 0;       ///< Price id
  int32_t GroupId = 0;  ///< Price group: the rows of one group are the prices of successive levels
  /// Level within the group. The price of a level is the row with that `Level`; when there is none, the last row of
  /// the group
  int32_t Level = 0;
  int32_t Index1 = 0;  ///< Item id of each part of the price
  int32_t Count1 = 0;  ///< Amount of each part; a part whose item id or amount is 0 is left out
  int32_t Index2 = 0;  ///< Item id of each part of the price
  int32_t Count2 = 0;  ///< Amount of each part; a part whose item id or amount is 0 is left out
  int32_t Index3 = 0;  ///< Item id of each part of the price
  int32_t Count3 = 0;  ///< Amount of each part; a part whose item id or amount is 0 is left out
  int32_t Index4 = 0;  ///< Item id of each part of the price
  int32_t Count4 = 0;  ///< Amount of each part; a part whose item id or amount is 0 is left out
  int32_t Index5 = 0;  ///< Item id of each part of the price
  int32_t Count5 = 0;  ///< Amount of each part; a part whose item id or amount is 0 is left out
  FIELDS(id, GroupId, Level, Index1, Count1, Index2, Count2, Index3, Count3, Index4, Count4, Index5, Count5)
};

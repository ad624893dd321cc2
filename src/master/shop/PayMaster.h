#pragma once
#include "framework/master/MasterBase.h"

/// Prices of up to five items. The prices of successive levels form a group; beyond the last level its price stays.
struct PayMaster : MasterBase<int32_t, PayMaster> {
  int32_t id = 0, GroupId = 0, Level = 0;
  /// Item and amount; a part without both is left out.
  int32_t Index1 = 0, Count1 = 0;
  int32_t Index2 = 0, Count2 = 0;
  int32_t Index3 = 0, Count3 = 0;
  int32_t Index4 = 0, Count4 = 0;
  int32_t Index5 = 0, Count5 = 0;
  FIELDS(id, GroupId, Level, Index1, Count1, Index2, Count2, Index3, Count3, Index4, Count4, Index5, Count5)
};

#pragma once
#include "framework/master/MasterBase.h"

/// The challenges of the tower and when they are open. Times are Unix seconds; 0 leaves an end open.
struct ChallengeBattleMaster : MasterBase<int32_t, ChallengeBattleMaster> {
  int32_t Key = 0;
  int32_t TargetId = 0;  ///< The first of its worlds; each challenge has a block of 1000.
  int64_t Start = 0, End = 0;
  int32_t CheckType = 0;  ///< 1: not for players who began their challenges before this account.
  int64_t CheckTime = 0;  ///< Seconds that each player has from the first visit; 0 for no such limit.
  FIELDS(Key, TargetId, Start, End, CheckType, CheckTime)
};

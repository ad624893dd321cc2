#pragma once
#include "framework/master/MasterBase.h"

/// Ranking events. Times are Unix milliseconds.
struct RankEventMaster : MasterBase<int32_t, RankEventMaster> {
  int32_t Key = 0;
  std::string Type;  ///< `E_Ranking`.
  int64_t Start = 0, End = 0;
  int64_t CheckStart = 0;  ///< From then on ranks are settled.
  std::string RewardKey;   ///< `RankRewardMaster::Key`.
  FIELDS(Key, Type, Start, End, CheckStart, RewardKey)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Ranking events. Times are Unix milliseconds.
struct RankEventMaster : MasterBase<int32_t, RankEventMaster> {
  int32_t Key = 0;   ///< Event id; its texts are the text keys "RankEventName_" and "RankEventDesc_" followed by the id
  std::string Type;  ///< Name of an E_Ranking: the ranking that the event runs on
  int64_t Start = 0;       ///< Start, Unix ms
  int64_t End = 0;         ///< End, Unix ms
  int64_t CheckStart = 0;  ///< Check date, Unix ms
  std::string RewardKey;   ///< `RankRewardMaster::Key` of the event's rewards, taken in ascending `rank_min`
  FIELDS(Key, Type, Start, End, CheckStart, RewardKey)
};

#pragma once
#include "framework/master/MasterBase.h"

/// The steps of the event passes, by rising `Index`.
struct EventPassRewardMaster : MasterBase<int32_t, EventPassRewardMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< `EventPassMaster` key.
  int32_t Index = 0;
  int64_t NeedPoint = 0;
  int32_t Reward = 0, RewardGold = 0;  ///< `RewardMaster::GroupKey`, for the free and the paid tracks.
  std::string RewardGoldType;          ///< `E_EventPassRewardGoldType`; unknown ones mean `Pass`.
  int32_t RewardGold2 = 0;
  std::string RewardGoldType2;
  FIELDS(id, GroupKey, Index, NeedPoint, Reward, RewardGold, RewardGoldType, RewardGold2, RewardGoldType2)
};

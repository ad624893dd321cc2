#pragma once
#include "framework/master/MasterBase.h"

/// Rewards for reaching a level. Track 1 is the level of the account.
struct LevelRewardMaster : MasterBase<int32_t, LevelRewardMaster> {
  int32_t id = 0, GroupKey = 0, Level = 0;
  int32_t Reward = 0;  ///< `RewardMaster::GroupKey`.
  FIELDS(id, GroupKey, Level, Reward)
};

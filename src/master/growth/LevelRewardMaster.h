#pragma once
#include "framework/master/MasterBase.h"

/// Rewards for reaching a level. Track 1 is the level of the account.
struct LevelRewardMaster : MasterBase<int32_t, LevelRewardMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Reward track; track 1 is the user level
  int32_t Level = 0;
  int32_t Reward = 0;  ///< Reward group granted on reaching the level
  FIELDS(id, GroupKey, Level, Reward)
};

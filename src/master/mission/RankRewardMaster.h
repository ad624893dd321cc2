#pragma once
#include "framework/master/MasterBase.h"

/// Rewards by rank. The set "PVP" is that of the weekly league.
struct RankRewardMaster : MasterBase<int32_t, RankRewardMaster> {
  int32_t pid = 0;
  std::string Key;
  int32_t is_show = 0;                 ///< Nothing asks for it: all rows are listed.
  int32_t rank_min = 0, rank_max = 0;  ///< Both included.
  std::string rank_type;               ///< `E_RankType`.
  int32_t reward_id = 0;               ///< `RewardMaster::GroupKey`.
  FIELDS(pid, Key, is_show, rank_min, rank_max, rank_type, reward_id)
};

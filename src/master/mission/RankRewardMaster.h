#pragma once
#include "framework/master/MasterBase.h"

/// Rewards by rank. The set "PVP" is that of the weekly league.
struct RankRewardMaster : MasterBase<int32_t, RankRewardMaster> {
  int32_t pid = 0;
  std::string Key;      ///< Reward set; the weekly league's set is "PVP", a ranking event names its set by `RewardKey`
  int32_t is_show = 0;  ///< 1: the row is shown
  int32_t rank_min = 0, rank_max = 0;  ///< Rank range of the row, both inclusive
  std::string rank_type;  ///< Name of an E_RankType: "TOP" rows are ranges of ranks; the league uses only "TOP" rows
  int32_t reward_id = 0;  ///< Reward group of the row
  FIELDS(pid, Key, is_show, rank_min, rank_max, rank_type, reward_id)
};

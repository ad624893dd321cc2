#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the defence dungeon. Beyond the last row its values stay.
struct DefenceBattleMaster : MasterBase<int32_t, DefenceBattleMaster> {
  /// The level: the row whose `Key` equals the `WorldMaster::Index` of the defence world; when no row matches, the
  /// last row. The next level is the row with `Key` + 1
  int32_t Key = 0;
  /// Score added for each coin pick-up: the defence world counts score where other worlds count coins
  int32_t Score = 0;
  /// Kills that clear the level, shown as kills "/" `ClearKill`; 0 or less: no target, and the screen shows the tip
  /// text DefenceKillCountTip
  int32_t ClearKill = 0;
  int32_t RewardCheckMin = 0, RewardCheckMax = 0;  ///< Kill range of the reward scale
  /// Reward count: scaled between these by the kills from `RewardCheckMin` to `RewardCheckMax`. The fast (sweep)
  /// reward is `RewardCountMax` times `DefenceFastRewardRate` (default 1000) in thousandths, rounded half to even
  int32_t RewardCountMin = 0, RewardCountMax = 0;
  int32_t DropKey = 0;  ///< Drop group of the level's rewards
  FIELDS(Key, Score, ClearKill, RewardCheckMin, RewardCheckMax, RewardCountMin, RewardCountMax, DropKey)
};

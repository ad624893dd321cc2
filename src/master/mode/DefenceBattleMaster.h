#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the defence dungeon. Beyond the last row its values stay.
struct DefenceBattleMaster : MasterBase<int32_t, DefenceBattleMaster> {
  int32_t Key = 0;                                 ///< `WorldMaster::Index` of the defence world.
  int32_t Score = 0;                               ///< For each coin picked up.
  int32_t ClearKill = 0;                           ///< Kills that clear the level; 0 for none.
  int32_t RewardCheckMin = 0, RewardCheckMax = 0;  ///< Kills between which the count grows.
  int32_t RewardCountMin = 0, RewardCountMax = 0;
  int32_t DropKey = 0;  ///< `DropMaster::GroupKey`.
  FIELDS(Key, Score, ClearKill, RewardCheckMin, RewardCheckMax, RewardCountMin, RewardCountMax, DropKey)
};

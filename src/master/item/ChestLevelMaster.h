#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the chests. Where a level has no row, the last of its kind counts.
struct ChestLevelMaster : MasterBase<int32_t, ChestLevelMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< The kind of chest.
  int32_t Level = 0;
  int32_t Exp = 0;              ///< Experience at which the level ends.
  int32_t TreasureGroupId = 0;  ///< `TreasureGroupMaster::GroupKey`.
  int32_t RewardId = 0;         ///< `RewardMaster::GroupKey`, granted for reaching the level.
  int32_t ShareLevelKey = 0;    ///< Another chest whose level counts instead; 0 for its own.
  std::string NameKey, TipKey;  ///< Text keys; {0} of the name is the level.
  FIELDS(id, GroupKey, Level, Exp, TreasureGroupId, RewardId, ShareLevelKey, NameKey, TipKey)
};

#pragma once
#include "framework/master/MasterBase.h"

/// The levels of the chests. Where a level has no row, the last of its kind counts.
struct ChestLevelMaster : MasterBase<int32_t, ChestLevelMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Chest kind; the user's chest record holds it with the chest's experience
  /// Level of the chest; a kind's rows are ordered by it, and its largest value is the kind's maximum level
  int32_t Level = 0;
  int32_t Exp = 0;  ///< Experience of the level; the `Exp` values in `Level` order form the chest's level table
  int32_t TreasureGroupId = 0;  ///< Treasure group that a chest of this level opens
  /// Reward group of the level: the chest's pending reward is the group of the row whose `Level` equals the chest's
  /// reward level (which starts at 1)
  int32_t RewardId = 0;
  int32_t ShareLevelKey = 0;  ///< Share key of the level
  std::string NameKey;        ///< Text key of the chest's name, a format whose {0} is the level
  std::string TipKey;         ///< Text key of the chest's tip
  FIELDS(id, GroupKey, Level, Exp, TreasureGroupId, RewardId, ShareLevelKey, NameKey, TipKey)
};

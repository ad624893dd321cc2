#pragma once
#include "framework/master/MasterBase.h"

/// What an ascension pays, by the stage reached.
struct AscendRewardMaster : MasterBase<int32_t, AscendRewardMaster> {
  int32_t id = 0;
  int32_t Stage = 0;            ///< Stage threshold of the row
  int32_t TreasureGroupId = 0;  ///< Treasure group of the ascension's treasures
  /// Treasure group used instead of `TreasureGroupId` when a stage value that the ascension window keeps is below the
  /// current stage
  int32_t FirstTreasureGroupId = 0;
  int32_t TreasureCount = 0;  ///< Number of treasures drawn
  /// Factor in thousandths on the ascension points and ascension status points of the stage
  int32_t AscendPointRate = 0;
  int32_t RewardId = 0;   ///< Reward group paid by the row; below 1 for none
  int32_t RewardId2 = 0;  ///< Second reward group; below 1 for none
  int32_t RewardId3 = 0;  ///< Third reward group; below 1 for none
  FIELDS(id, Stage, TreasureGroupId, FirstTreasureGroupId, TreasureCount, AscendPointRate, RewardId, RewardId2,
         RewardId3)
};

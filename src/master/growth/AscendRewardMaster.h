#pragma once
#include "framework/master/MasterBase.h"

/// What an ascension pays, by the stage reached.
struct AscendRewardMaster : MasterBase<int32_t, AscendRewardMaster> {
  int32_t id = 0;
  int32_t Stage = 0;                 ///< From this stage on.
  int32_t TreasureGroupId = 0;       ///< `TreasureGroupMaster::GroupKey`.
  int32_t FirstTreasureGroupId = 0;  ///< Instead, at a stage never reached before.
  int32_t TreasureCount = 0;
  int32_t AscendPointRate = 0;                         ///< Factor on the points of the stage, in thousandths.
  int32_t RewardId = 0, RewardId2 = 0, RewardId3 = 0;  ///< `RewardMaster::GroupKey`.
  FIELDS(id, Stage, TreasureGroupId, FirstTreasureGroupId, TreasureCount, AscendPointRate, RewardId, RewardId2,
         RewardId3)
};

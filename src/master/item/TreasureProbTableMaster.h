#pragma once
#include "framework/master/MasterBase.h"

/// Second step of drawing a treasure: a row of the table by weight is what the player gets.
struct TreasureProbTableMaster : MasterBase<int32_t, TreasureProbTableMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;    ///< Probability table
  std::string RewardType;  ///< Item type of the reward: name of an E_ItemType
  int32_t TargetId = 0;    ///< Item id of the reward
  int32_t CountMin = 0;    ///< Lower bound of the count
  int32_t CountMax = 0;    ///< Upper bound of the count; equal bounds, or 0, give exactly `CountMin`
  int32_t Prob = 0;        ///< Weight of the row in its table; 0: never drawn
  int32_t OverlapKey = 0;
  FIELDS(id, GroupKey, RewardType, TargetId, CountMin, CountMax, Prob, OverlapKey)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Second step of drawing a treasure: a row of the table by weight is what the player gets.
struct TreasureProbTableMaster : MasterBase<int32_t, TreasureProbTableMaster> {
  int32_t id = 0, GroupKey = 0;
  std::string RewardType;  ///< `E_ItemType`; it tells what `TargetId` names.
  int32_t TargetId = 0, CountMin = 0;
  int32_t CountMax = 0;  ///< 0 or the same as `CountMin`: always that many.
  int32_t Prob = 0;      ///< Weight; 0 is never drawn.
  int32_t OverlapKey = 0;
  FIELDS(id, GroupKey, RewardType, TargetId, CountMin, CountMax, Prob, OverlapKey)
};

#pragma once
#include "framework/master/MasterBase.h"

/// What a patrol brings, by world and stage group. Where a group has no rows, the highest lower one counts.
struct PatrolRewardMaster : MasterBase<int32_t, PatrolRewardMaster> {
  int32_t id = 0;
  int32_t World = 0;
  int32_t Index = 0;         ///< Stage group: stage n belongs to group n divided by 10, rounded up
  std::string ItemType;      ///< The item kind: name of an E_ItemType
  int32_t ItemId = 0;        ///< Item id, or the treasure group for a treasure
  int32_t Min = 0, Max = 0;  ///< Amount range per `Time` minutes
  int32_t Time = 0;          ///< Minutes that one unit of the range covers
  FIELDS(id, World, Index, ItemType, ItemId, Min, Max, Time)
};

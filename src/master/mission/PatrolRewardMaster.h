#pragma once
#include "framework/master/MasterBase.h"

/// What a patrol brings, by world and stage group. Where a group has no rows, the highest lower one counts.
struct PatrolRewardMaster : MasterBase<int32_t, PatrolRewardMaster> {
  int32_t id = 0, World = 0;
  int32_t Index = 0;     ///< Stage n belongs to n / 10, rounded up.
  std::string ItemType;  ///< `E_ItemType`; it tells what `ItemId` names.
  int32_t ItemId = 0;
  int32_t Min = 0, Max = 0;  ///< For each `Time` minutes.
  int32_t Time = 0;
  FIELDS(id, World, Index, ItemType, ItemId, Min, Max, Time)
};

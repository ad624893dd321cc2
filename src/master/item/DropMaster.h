#pragma once
#include "framework/master/MasterBase.h"

/// What stages drop.
struct DropMaster : MasterBase<int32_t, DropMaster> {
  int32_t id = 0, GroupKey = 0;
  int32_t Stage = 0;            ///< Of the rows of a group with the same slot only one drops, the first that succeeds.
  std::string DropType;         ///< `E_ItemType`; it tells what `TreasureGroupId` names.
  int32_t TreasureGroupId = 0;  ///< A treasure group, or an item.
  int32_t TreasureCountMin = 0, TreasureCountMax = 0;
  int32_t DropProb = 0;  ///< Thousandths, for each treasure or for all items at once; 0 never drops.
  FIELDS(id, GroupKey, Stage, DropType, TreasureGroupId, TreasureCountMin, TreasureCountMax, DropProb)
};

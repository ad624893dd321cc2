#pragma once
#include "framework/master/MasterBase.h"

/// What stages drop.
struct DropMaster : MasterBase<int32_t, DropMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Drop group of the stage
  /// Drop slot: of the rows of a group that share a `Stage` value, only the first that drops anything counts (rows
  /// are tried in random order)
  int32_t Stage = 0;
  std::string DropType;          ///< "Treasure", or an item type name
  int32_t TreasureGroupId = 0;   ///< For "Treasure" the treasure group; for an item type the item id
  int32_t TreasureCountMin = 0;  ///< Lower bound of the count
  int32_t TreasureCountMax = 0;  ///< Upper bound of the count; without a "Drop" rule the count is this bound
  int32_t DropProb = 0;          ///< Chance per unit in thousandths; 0: the row never drops
  FIELDS(id, GroupKey, Stage, DropType, TreasureGroupId, TreasureCountMin, TreasureCountMax, DropProb)
};

#pragma once
#include "framework/master/MasterBase.h"

/// What a reward consists of: all rows of its group, in the order of the file.
struct RewardMaster : MasterBase<int32_t, RewardMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Reward id: the rows whose `GroupKey` equals a reward id make up that reward, in file order
  std::string ItemType;  ///< The item kind: name of an E_ItemType
  int32_t TargetId = 0;  ///< Item id, or the treasure group for a treasure
  int32_t Count = 0;     ///< Amount; for a treasure, the number of treasures, each drawn separately
  FIELDS(id, GroupKey, ItemType, TargetId, Count)
};

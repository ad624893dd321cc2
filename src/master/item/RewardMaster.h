#pragma once
#include "framework/master/MasterBase.h"

/// What a reward consists of: all rows of its group, in the order of the file.
struct RewardMaster : MasterBase<int32_t, RewardMaster> {
  int32_t id = 0, GroupKey = 0;
  std::string ItemType;  ///< `E_ItemType`; it tells what `TargetId` names.
  int32_t TargetId = 0;
  int32_t Count = 0;  ///< That many treasures are drawn one by one.
  FIELDS(id, GroupKey, ItemType, TargetId, Count)
};

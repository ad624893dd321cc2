#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The growth of one kind of chest, as it is saved.
struct UserChestLevelEntity : StoredRecord {
  int32_t Key = 0;          ///< `ChestLevelMaster::GroupKey`.
  int64_t Exp = 0;          ///< Of all levels together.
  int32_t RewardLevel = 0;  ///< The level whose reward is claimed next; 0 means 1.
  FIELDS(Key, Exp, RewardLevel)
};

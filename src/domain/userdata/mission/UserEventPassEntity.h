#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The progress in one event pass as it is saved.
struct UserEventPassEntity : StoredRecord {
  int64_t Point = 0;
  int32_t Key = 0;
  List<int32_t> RewardFreeIds, RewardPassIds, RewardPassIds2;  ///< The claimed steps of each track.
  FIELDS(Point, Key, RewardFreeIds, RewardPassIds, RewardPassIds2)
};

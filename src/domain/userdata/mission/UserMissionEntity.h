#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The progress in one mission as it is saved.
struct UserMissionEntity : StoredRecord {
  int32_t Current = 0;
  int32_t MissionId = 0;
  int64_t CreateTimeStamp = 0;  ///< Ticks of a date in UTC.
  int32_t IsRewarded = 0;       ///< 1 or 0.
  int32_t ExtValue = 0;
  FIELDS(Current, MissionId, CreateTimeStamp, IsRewarded, ExtValue)
};

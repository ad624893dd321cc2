#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// One bought monthly pass as it is saved. Buying it again makes another record.
struct UserMonthlyFeeEntity : StoredRecord {
  uint32_t Uid = 0;
  int32_t Id = 0;               ///< `MonthlyFeeMaster` key.
  int64_t CreateTimeStamp = 0;  ///< Ticks of `DateTime`.
  List<int64_t> RewardStamps;   ///< Unix ms of each daily reward.
  int32_t Used = 0;             ///< 1 once they were all had.
  FIELDS(Uid, Id, CreateTimeStamp, RewardStamps, Used)
};

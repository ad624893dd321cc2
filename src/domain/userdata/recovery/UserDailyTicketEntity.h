#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The daily uses of one advert boost, as they are saved.
struct UserDailyTicketEntity : StoredRecord {
  int32_t TicketId = 0, MaxCount = 0, Current = 0;
  int64_t StampTime = 0;  ///< The last use or refill, in ticks of `DateTime`.
  FIELDS(TicketId, MaxCount, Current, StampTime)
};

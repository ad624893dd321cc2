#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// When something last happened, by the server's clock.
struct UserTimeStampEntity : StoredRecord {
  std::string Key;   ///< A member of `E_TIMESTAMP`.
  int64_t Tick = 0;  ///< Date ticks in UTC, cut to thousands; 0 for never.
  FIELDS(Key, Tick)
};

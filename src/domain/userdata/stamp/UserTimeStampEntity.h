#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// When something last happened, by the server's clock.
struct UserTimeStampEntity : StoredRecord {
  std::string Key;               ///< A member of `E_TIMESTAMP`.
  int64_t Tick = 0;              ///< Date ticks in UTC, cut to thousands; 0 for never.
  int32_t World = 0, Stage = 0;  ///< Where the player was then, for what keeps its price until the next stamp.
  FIELDS(Key, Tick, World, Stage)
};

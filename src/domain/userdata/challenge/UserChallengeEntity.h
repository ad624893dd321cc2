#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The progress in one challenge tower as it is saved.
struct UserChallengeEntity : StoredRecord {
  int64_t Create = 0;  ///< When it opened for this player, in Unix seconds.
  int32_t Key = 0;
  int32_t Stage = 0;  ///< The best one cleared.
  FIELDS(Create, Key, Stage)
};

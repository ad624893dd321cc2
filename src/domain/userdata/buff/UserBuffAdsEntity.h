#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// One advert buff as it is saved, and as it travels with a published team.
struct UserBuffAdsEntity : StoredRecord {
  int32_t Key = 0, Exp = 0, Level = 1;
  int64_t EndStamp = 0;  ///< Its end in Unix seconds.
  int64_t EndSec = 0;    ///< Seconds of battle that are left.
  FIELDS(Key, Exp, Level, EndStamp, EndSec)
};

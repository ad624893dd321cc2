#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// How often the event has happened that one counting skill grows by.
struct UserStatisticsEntity : StoredRecord {
  std::string Key;  ///< That of the skill.
  int32_t Count = 0;
  FIELDS(Key, Count)
};

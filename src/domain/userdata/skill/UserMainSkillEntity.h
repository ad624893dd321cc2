#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// One main skill as it is saved.
struct UserMainSkillEntity : StoredRecord {
  int32_t Id = 0;      ///< `MainSkillMaster::Key`.
  int32_t Level = 0;   ///< 0 while it isn't learned.
  int32_t Count = 0;   ///< Cards held.
  int32_t ALevel = 0;  ///< Awakenings.
  FIELDS(Id, Level, Count, ALevel)
};

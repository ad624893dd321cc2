#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// One pet as it is saved.
struct UserPetEntity : StoredRecord {
  int32_t PetId = 0;
  int32_t Level = 0;  ///< 0 while it isn't obtained.
  int32_t CardCount = 0;
  FIELDS(PetId, Level, CardCount)
};

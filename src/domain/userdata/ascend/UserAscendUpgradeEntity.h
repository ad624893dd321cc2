#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The level bought in one row of `AscendUpgradeMaster`.
struct UserAscendUpgradeEntity : StoredRecord {
  int32_t Level = 0;
  int32_t Id = 0;
  FIELDS(Level, Id)
};

/// The level bought in one row of `AscendStatusMaster`.
struct UserAscendStatusEntity : StoredRecord {
  int32_t Level = 0;
  int32_t Id = 0;
  int64_t Used = 0;  ///< Points spent; for the record only.
  FIELDS(Level, Id, Used)
};

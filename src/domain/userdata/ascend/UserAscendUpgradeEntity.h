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
  int64_t Used = 0;   ///< What the levels cost when the record was read; for the record only.
  int64_t Paid = -1;  ///< What a reset gives back. Records from before version 1.0.2 don't tell.
  FIELDS(Level, Id, Used, Paid)
};

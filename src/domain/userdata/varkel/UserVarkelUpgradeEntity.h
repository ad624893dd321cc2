#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// The level bought in one row of `VarkelUpgradeMaster`.
struct UserVarkelUpgradeEntity : StoredRecord {
  int32_t Level = 0;
  int32_t Id = 0;
  FIELDS(Level, Id)
};

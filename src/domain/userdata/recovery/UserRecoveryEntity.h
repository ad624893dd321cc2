#pragma once
#include "domain/userdata/save/StoredRecord.h"
#include "engine/core/Enum.h"

/// The counters that refill with time. A member's name is the key of its row in `RecoveryMaster`.
ENUM(E_RecoveryType, Energy, FarmingDungeon, Raid, RaidCreate, NoDieBoss)

/// One counter as it is saved: the points of one moment, and the refills since the daily reset.
struct UserRecoveryEntity : StoredRecord {
  int32_t RecoveryType = 0;
  int32_t CurrentPoint = 0;
  int32_t UseCountGem = 0, UseCountAds = 0, UseCountItem = 0;
  int64_t StampTime = 0;  ///< That moment, in Unix seconds of the server's clock.
  FIELDS(RecoveryType, CurrentPoint, UseCountGem, UseCountAds, UseCountItem, StampTime)

  E_RecoveryType RecoveryTypeEnum() const { return E_RecoveryType(RecoveryType); }
};

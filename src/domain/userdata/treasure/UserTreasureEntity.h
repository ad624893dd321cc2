#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// One treasure box and what was drawn for it. Drops, results and purchases pass these on as well as the store.
struct UserTreasureEntity : StoredRecord {
  uint32_t Uid = 0;        ///< 0 while no store holds the box.
  int32_t TreasureId = 0;  ///< The treasure group that it was drawn from.
  int32_t ItemType = 0;    ///< An `E_ItemType`.
  int32_t ItemId = 0;
  int32_t ItemValue = 0;
  int32_t Seed = 0;
  FIELDS(Uid, TreasureId, ItemType, ItemId, ItemValue, Seed)
};

#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// How many of one item the player owns.
struct UserItemEntity : StoredRecord {
  UserItemEntity() = default;
  UserItemEntity(int32_t itemId, int64_t count) : Count(count), ItemId(itemId) {}

  int64_t Count = 0;
  int32_t ItemId = 0;
  FIELDS(Count, ItemId)
};

/// The daily refills of one item.
struct UserItemRefillEntity : StoredRecord {
  int32_t ItemId = 0;
  int64_t Count = 0;  ///< Refills so far.
  int64_t Day = 0;    ///< Of the latest: its day of the year in UTC.
  FIELDS(ItemId, Count, Day)
};

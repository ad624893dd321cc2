#pragma once
#include "domain/userdata/save/StoredRecord.h"

/// One thing that a log record says was gained or spent.
struct Item : StoredRecord {
  int32_t Tp = 0;  ///< `E_ItemType`.
  int32_t Id = 0;
  int64_t Cnt = 0;  ///< How many; of equipment its level.
  int64_t My = 0;   ///< Held afterwards; of equipment its uid.
  FIELDS(Tp, Id, Cnt, My)

  Item() = default;
  Item(int32_t type, int32_t id, int64_t count, int64_t held) : Tp(type), Id(id), Cnt(count), My(held) {}
};

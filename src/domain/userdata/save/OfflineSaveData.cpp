/*
 * Tracks one unpaid absence by its two ends: `Leave` opens it, `Return` closes it, and `Settle`
 * pays it off from the start.
 */
#include "domain/userdata/save/OfflineSaveData.h"

#include <algorithm>

void OfflineSaveData::Leave(int64_t now) {
  if (LastTick != 0 && !IsOver()) return;
  const int64_t end = IsOver() ? EndBy(now) : 0, owed = end - LastTick;
  // Moves an unpaid absence up to now: with 1000 to 4000 owed and `now` at 9000, the start becomes
  // 6000.
  LastTick = now - owed;
  ReturnTick = 0;
  Save();
}

void OfflineSaveData::Return(int64_t now) {
  if (LastTick == 0 || IsOver()) return;
  ReturnTick = EndBy(now);
  Save();
}

int64_t OfflineSaveData::EndBy(int64_t now) {
  const int64_t end = IsOver() ? ReturnTick = std::min(ReturnTick, now) : now;
  LastTick = std::min(LastTick, end);
  return end;
}

void OfflineSaveData::Settle(int64_t milliseconds) {
  LastTick += milliseconds;
  if (IsOver() && LastTick >= ReturnTick) LastTick = ReturnTick = 0;
  Note();
}

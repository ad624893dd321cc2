#pragma once
#include "framework/save/SaveData.h"

/// The time that the player was away and has yet to be paid for, by the server's clock in Unix ms. Absences that follow
/// each other unpaid grow into one.
struct OfflineSaveData : SaveData<OfflineSaveData> {
  int64_t LastTick = 0;    ///< Its start; 0 where nothing is owed.
  int64_t ReturnTick = 0;  ///< Its end; 0 while it lasts.
  FIELDS(LastTick, ReturnTick)
  TYPE(Brisolt.Core.OfflineSaveData)

  // Each saves.
  void Leave(int64_t now);
  void Return(int64_t now);
  /// It reaches the device together with the save that holds the reward.
  void Settle(int64_t milliseconds);

  bool IsOver() const { return ReturnTick != 0; }
  /// Its end, or now while it lasts. What a clock has told that was ahead of this one is set right.
  int64_t EndBy(int64_t now);
};

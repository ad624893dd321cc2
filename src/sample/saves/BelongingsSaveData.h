#pragma once
#include "framework/save/SaveData.h"

/// What the player owns in the sample world; a new one begins with this. It is one record, so that what was paid and
/// what was bought are saved together.
struct BelongingsSaveData : SaveData<BelongingsSaveData> {
  int64_t Coins = 1284900, Gems = 3420;
  int32_t BladeLevel = 45;
  bool IsBladeWorn = true;
  FIELDS(Coins, Gems, BladeLevel, IsBladeWorn)
  TYPE(Brisolt.Sample.BelongingsSaveData)
};

#pragma once
#include "framework/save/SaveData.h"

/// How loud the player wants it, 0 to 1.
struct VolumeSaveData : SaveData<VolumeSaveData> {
  float Music = 0.4f, Effects = 1;
  FIELDS(Music, Effects)
  TYPE(Brisolt.Sample.VolumeSaveData)
};

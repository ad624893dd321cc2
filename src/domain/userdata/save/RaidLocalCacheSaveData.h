#pragma once
#include "framework/save/SaveData.h"

/// The raid room that the player has made, to enter it again after a restart.
struct RaidLocalCacheSaveData : SaveData<RaidLocalCacheSaveData> {
  std::string RaidId;  ///< Empty for none.
  int64_t Ts = 0;      ///< When it was made, Unix ms.
  FIELDS(RaidId, Ts)
  TYPE(Brisolt.UserData.User.RaidLocalCacheSaveData)
};

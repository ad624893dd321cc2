#pragma once
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "framework/save/SaveData.h"

/// The raid room that the player is in, to enter it again after a restart.
struct RaidLocalCacheSaveData : SaveData<RaidLocalCacheSaveData> {
  std::string RaidId;  ///< Empty for none.
  int64_t Ts = 0;      ///< When the player entered it, Unix ms.
  int32_t IsOwner = 0;
  /// Of the player's last battle there, until the room's log has it under this key. Null once it has.
  Ref<DataRaidBattleNodeLog> Result;
  std::string ResultKey;
  FIELDS(RaidId, Ts, IsOwner, Result, ResultKey)
  TYPE(Brisolt.UserData.User.RaidLocalCacheSaveData)
};

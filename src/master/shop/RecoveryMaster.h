#pragma once
#include "framework/master/MasterBase.h"

/// Points that come back over time: energy and the tickets of some modes.
struct RecoveryMaster : MasterBase<std::string, RecoveryMaster> {
  std::string Key;   ///< "Energy", "FarmingDungeon", "Raid", "RaidCreate" or "NoDieBoss".
  int32_t Time = 0;  ///< Seconds for one point.
  int32_t MaxPoint = 0;
  int32_t IconItemId = 0;  ///< The item whose icon stands for them.
  /// Price in gems, what it brings, and how often.
  int32_t RecoveryGem = 0, RecoveryGemPoint = 0, RecoveryGemLimit = 0;
  int32_t RecoveryAdsPoint = 0, RecoveryAdsLimit = 0;  ///< The same for adverts.
  int32_t RecoveryItem = 0, RecoveryItemPoint = 0;     ///< The same for an item; 0 for none.
  int32_t CanOver = 0;                                 ///< Not 0: refills may go beyond `MaxPoint`.
  int32_t AddGemByCount = 0;                           ///< Added to the price with each refill.
  FIELDS(Key, Time, MaxPoint, IconItemId, RecoveryGem, RecoveryGemPoint, RecoveryGemLimit, RecoveryAdsPoint,
         RecoveryAdsLimit, RecoveryItem, RecoveryItemPoint, CanOver, AddGemByCount)
};

#pragma once
#include "framework/master/MasterBase.h"

/// Points that come back over time: energy and the tickets of some modes.
struct RecoveryMaster : MasterBase<std::string, RecoveryMaster> {
  /// The member name of the user data's recovery kind: "Energy", "FarmingDungeon", "Raid", "RaidCreate" and
  /// "NoDieBoss"; the table holds one row for each
  std::string Key;
  int32_t Time = 0;  ///< Seconds needed to regain one point
  /// Points at which recovery stops; a player's first record of the kind starts full. Account bonuses may raise the
  /// cap
  int32_t MaxPoint = 0;
  int32_t IconItemId = 0;         ///< Item id whose icon stands for the points; 0 or less: none
  int32_t RecoveryGem = 0;        ///< Gem price of a gem refill
  int32_t RecoveryGemPoint = 0;   ///< Points that a gem refill gives
  int32_t RecoveryGemLimit = 0;   ///< Gem refills allowed
  int32_t RecoveryAdsPoint = 0;   ///< Points that an advert refill gives
  int32_t RecoveryAdsLimit = 0;   ///< Advert refills allowed
  int32_t RecoveryItem = 0;       ///< Item id spent, one at a time, for an item refill; below 1: no item refill
  int32_t RecoveryItemPoint = 0;  ///< Points that an item refill gives
  int32_t CanOver = 0;            ///< 0: a refill never raises the points above the cap; not 0: refills may exceed it
  /// Gem price added per gem refill already used: the price is `RecoveryGem` + `AddGemByCount` × uses
  int32_t AddGemByCount = 0;
  FIELDS(Key, Time, MaxPoint, IconItemId, RecoveryGem, RecoveryGemPoint, RecoveryGemLimit, RecoveryAdsPoint,
         RecoveryAdsLimit, RecoveryItem, RecoveryItemPoint, CanOver, AddGemByCount)
};

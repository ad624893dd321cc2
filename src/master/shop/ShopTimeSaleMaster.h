#pragma once
#include "framework/master/MasterBase.h"

/// Offers that take turns in the shop's time sale, drawn by weight.
struct ShopTimeSaleMaster : MasterBase<int32_t, ShopTimeSaleMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< `ShopMaster::TargetId` of the place where it appears.
  int32_t RewardId = 0;  ///< `RewardMaster::GroupKey`.
  std::string PayType;   ///< `E_PayType`.
  int32_t ItemId = 0;    ///< To pay with where `PayType` is `Item`.
  int32_t Price = 0;     ///< Of `CoinStage` in units that grow with the player's world.
  int32_t BuyCount = 0;
  int32_t DiscountRate = 0;  ///< Percent to show; 0 for none.
  int32_t Weight = 0;
  int32_t Overlapkey = 0;    ///< Of offers with the same one only one is shown at a time.
  int32_t HideTreasure = 0;  ///< 1: what the treasure holds stays a secret.
  std::string LocalizeKey;   ///< Text key of its name.
  FIELDS(id, GroupKey, RewardId, PayType, ItemId, Price, BuyCount, DiscountRate, Weight, Overlapkey, HideTreasure,
         LocalizeKey)
};

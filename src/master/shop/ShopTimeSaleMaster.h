#pragma once
#include "framework/master/MasterBase.h"

/// Offers that take turns in the shop's time sale, drawn by weight.
struct ShopTimeSaleMaster : MasterBase<int32_t, ShopTimeSaleMaster> {
  int32_t id = 0;        ///< Offer id; also added to the slot's random seed
  int32_t GroupKey = 0;  ///< The time-sale slot whose `ShopMaster::TargetId` equals it offers this row
  int32_t RewardId = 0;  ///< Reward group of the offer
  std::string PayType;   ///< Name of an E_PayType of the offer's price
  int32_t ItemId = 0;    ///< Item id paid with when `PayType` is `Item`
  /// Price; with `PayType` `CoinStage` the price is in stage-coin units, converted by the player's last world
  int32_t Price = 0;
  int32_t BuyCount = 0;      ///< Purchases allowed per offer; above 1 the slot shows the remaining count
  int32_t DiscountRate = 0;  ///< Discount shown on the offer; below 1: no discount mark
  int32_t Weight = 0;        ///< Weight of the offer when a slot draws its offer
  int32_t Overlapkey = 0;    ///< Offers with the same `Overlapkey` are never shown in two slots at once
  int32_t HideTreasure = 0;  ///< 1: the offer hides the contents of its treasure
  std::string LocalizeKey;   ///< Text key of the offer's name and description
  FIELDS(id, GroupKey, RewardId, PayType, ItemId, Price, BuyCount, DiscountRate, Weight, Overlapkey, HideTreasure,
         LocalizeKey)
};

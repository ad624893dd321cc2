#pragma once
#include "framework/master/MasterBase.h"

/// All that the shop sells.
struct ShopMaster : MasterBase<int32_t, ShopMaster> {
  int32_t ShopId = 0;
  std::string Type;  ///< `E_ShopItemType`; it tells what `TargetId` names.
  /// `RewardMaster::GroupKey`, of draws `ChestLevelMaster::GroupKey`, of time sales their group.
  int32_t TargetId = 0;
  int32_t IsShow = 0;
  int32_t CustomValue = 0;  ///< By the kind: for draws how many at once.
  std::string Name;         ///< For designers; players see `L_ShopMaster`.
  std::string icon_name;    ///< Of an item. Some windows read a colour here.
  std::string pay_type;     ///< `E_PayType`; "Purchase" is real money.
  int32_t price_value = 0;  ///< Of real money what is shown until the store has told its price.
  std::string purchase_key_ios, purchase_key_and, purchase_key_ios_vip, purchase_key_and_vip;
  std::string start, end;                 ///< "yyyy/MM/dd HH:mm:ss" in UTC; empty for no limit.
  int32_t TicketId = 0, TicketCount = 0;  ///< An item that pays instead of the price, and how many.
  int32_t LimitCount = 0;
  int32_t LimitType = 0;  ///< `E_LimitShopConditionType` by number.
  int32_t IsNew = 0;
  int32_t IsShowMulti = 0;  ///< 1: several can be bought at once.
  int32_t Mileage = 0;      ///< Points that a purchase brings.
  int32_t FirstReward = 0;  ///< `RewardMaster::GroupKey`, for the first purchase.
  int32_t StepUp = 0;       ///< The step that must be bought before this one; 0 for none.
  int32_t PayId = 0;        ///< The item to pay with where `pay_type` is `Item`.
  FIELDS(ShopId, Type, TargetId, IsShow, CustomValue, Name, icon_name, pay_type, price_value, purchase_key_ios,
         purchase_key_and, purchase_key_ios_vip, purchase_key_and_vip, start, end, TicketId, TicketCount, LimitCount,
         LimitType, IsNew, IsShowMulti, Mileage, FirstReward, StepUp, PayId)

  /// The product as the store knows it.
  const std::string& GetPurchaseKey() const { return purchase_key_and; }
  /// Those of both stores, ours first; either may be empty.
  List<std::string> GetPurchaseKeysAll() const { return {purchase_key_and, purchase_key_ios}; }
};

#pragma once
#include "framework/master/MasterBase.h"

/// All that the shop sells.
struct ShopMaster : MasterBase<int32_t, ShopMaster> {
  int32_t ShopId = 0;  ///< Shop item id; the localised name and description are looked up by it
  /// Name of an E_ShopItemType: the kind of item (time sale, packs, gems, coins, packages, heroes, passes, mileage,
  /// monthly pass, step-up, special shops and others)
  std::string Type;
  /// What the item grants, read by the kind's purchase process: a reward group for the reward kinds (coins, mileage,
  /// gem shop, special shop and others); for a time-sale slot, the `ShopTimeSaleMaster::GroupKey` of its offers
  int32_t TargetId = 0;
  int32_t IsShow = 0;       ///< 1: the item is shown, while inside its sale window
  int32_t CustomValue = 0;  ///< A value of the kind
  std::string Name;         ///< Internal item name, sent as the parameter "ItemName" of the purchase analytics event
  std::string icon_name;    ///< Icon name of the item; the mileage and special shop windows read it as an HTML colour
  /// Name of an E_PayType: how the item is paid. Items whose `pay_type` is "Purchase" are the real-money products
  /// that the store is initialised with
  std::string pay_type;
  /// Price in the pay type's currency; for real-money items the price shown when the store gives no localised price,
  /// formatted as "₩{0:N0}"
  int32_t price_value = 0;
  std::string purchase_key_ios;      ///< Store product identifier on the other mobile platform
  std::string purchase_key_and;      ///< Store product identifier on Android; the identifier that the game uses
  std::string purchase_key_ios_vip;  ///< VIP variant of field 9
  std::string purchase_key_and_vip;  ///< VIP variant of field 10
  /// Start of the sale window, a date-time text parsed by `TimeUtility.ParseString`; empty: no start bound
  std::string start;
  std::string end;       ///< End of the sale window, the same form; empty: no end bound
  int32_t TicketId = 0;  ///< Item id of a ticket that can pay for the item instead; 0 or less: none
  /// Tickets needed; when the player holds at least this many, the ticket is offered as the price
  int32_t TicketCount = 0;
  int32_t LimitCount = 0;   ///< Purchase limit
  int32_t LimitType = 0;    ///< Kind of the purchase limit
  int32_t IsNew = 0;        ///< 1: the item carries the "new" mark
  int32_t IsShowMulti = 0;  ///< 1: the item offers a multiple purchase
  int32_t Mileage = 0;      ///< Mileage points granted with a completed real-money purchase; 0 or less: none
  int32_t FirstReward = 0;  ///< Reward group added to the first purchase
  int32_t StepUp = 0;       ///< `ShopId` of the next step of a step-up package; below 1: none
  /// Item id paid with when `pay_type` is `Item` (and no time sale applies); 0: the pay type's own currency item
  int32_t PayId = 0;
  FIELDS(ShopId, Type, TargetId, IsShow, CustomValue, Name, icon_name, pay_type, price_value, purchase_key_ios,
         purchase_key_and, purchase_key_ios_vip, purchase_key_and_vip, start, end, TicketId, TicketCount, LimitCount,
         LimitType, IsNew, IsShowMulti, Mileage, FirstReward, StepUp, PayId)

  /// The product as the store knows it.
  const std::string& GetPurchaseKey() const { return purchase_key_and; }
  /// Those of both stores, ours first; either may be empty.
  List<std::string> GetPurchaseKeysAll() const { return {purchase_key_and, purchase_key_ios}; }
};

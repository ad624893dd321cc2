#include "master/Tables.h"
#include "master/define/ShopEnums.h"
#include "master/shop/BuffAdsMaster.h"
#include "master/shop/DailyItemRefillMaster.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/shop/PayMaster.h"
#include "master/shop/RecoveryMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"

namespace {
constexpr auto draws = {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack"};
/// What is shown as a number of items, and taken as such.
constexpr auto inItems = {"Gem", "Coin", "Item", "Ads", "AscendPoint", "Ruby", "Mileage", "PayGem", "Energy"};
}  // namespace

void Tables::AddShop() {
  Add<&ShopMaster::ShopId>()
      .Row("L_ShopMaster", {"ShopId"})
      .Filled({"Type"})
      .Date({"start", "end"})
      .Member<E_ShopItemType>({"Type"})
      .Where("Type", {"TimeSale"})
      .Row("ShopTimeSaleMaster.GroupKey", {"TargetId"})
      .Where("Type", draws)
      .Row("ChestLevelMaster.GroupKey", {"TargetId"})
      .Needed()
      .Unless("Type", draws)
      .AndNot("Type", {"TimeSale"})
      .Row("RewardMaster.GroupKey", {"TargetId"})
      .Needed()
      .Where("Type", {"Limited", "Package", "Mileage", "Step", "PayGemShop", "MistrelShop", "TradeShop"})
      .Color({"icon_name"})
      .Where("Type", draws)
      .Sprite("ItemIcon/*", {"icon_name"})
      .Where("Type", {"Gem", "Coin", "Character", "Pass", "MonthlyFee"})
      .Sprite("ItemIcon/*", {"icon_name"})
      .Where("Type", draws)
      .Filled({"CustomValue"})
      .Where("Type", {"Pass"})  // or a second try would pay again for one that hasn't come yet
      .Filled({"LimitCount"})

      .Unless("Type", {"TimeSale"})
      .Filled({"pay_type"})
      .Unless("Type", {"TimeSale"})
      .AndNot("pay_type", {"Ads"})
      .Filled({"price_value"})
      .Member<E_PayType>({"pay_type"})
      .Where("Type", {"Limited", "Package", "Step", "Pass"})  // whose windows show a price in money
      .OneOf({"Purchase"}, {"pay_type"})
      .Where("Type", {"Gem", "Coin", "MonthlyFee"})
      .AndNot("pay_type", {"Purchase"})
      .OneOf(inItems, {"pay_type"})
      .Unless("Type", {"Limited", "Package", "Step", "Pass", "Gem", "Coin", "MonthlyFee"})
      .OneOf(inItems, {"pay_type"})
      .Where("pay_type", {"Purchase"})
      .Filled({"purchase_key_and"})
      .Kept("purchase_key_and")  // who has paid may come for it weeks later
      .Agree("purchase_key_and", {"Type", "TargetId", "FirstReward", "Mileage", "price_value"})
      .Where("pay_type", {"Purchase"})  // the store takes no tickets
      .Unread({"TicketId"})
      .Unless("pay_type", {"Purchase"})
      .Unread({"FirstReward", "Mileage"})
      .Where("pay_type", {"Item"})
      .Filled({"PayId"})
      .Unless("pay_type", {"Item"})
      .Unread({"PayId"})
      .Row("ItemMaster", {"PayId"})
      .Row("RewardMaster.GroupKey", {"FirstReward"})
      .HeldItem({"TicketId"})
      .Together("TicketId", "TicketCount")
      .With("LimitCount", {"LimitType"})
      .Member<E_LimitShopConditionType>({"LimitType"})
      .Row("ShopMaster", {"StepUp"})
      .Onward()
      .Having("pay_type", "Purchase")  // what is paid for otherwise doesn't count as a step
      .Where("IsShow", {"1"})          // a step behind one that is sold no more could never be bought
      .Row("ShopMaster", {"StepUp"})
      .Having("IsShow", "1")
      .Where("end", {""})  // nor one that stays when the one before has gone
      .Row("ShopMaster", {"StepUp"})
      .Having("end", "")

      // What the windows of each kind don't look at.
      .Where("Type", draws)
      .Unread({"LimitCount", "IsNew", "IsShowMulti", "StepUp"})
      .Where("Type", {"Gem", "Coin"})
      .Unread({"LimitCount", "IsNew", "CustomValue", "StepUp"})
      .Where("Type", {"Limited", "Package", "Step"})
      .Unread({"TicketId"})
      .Where("Type", {"Mileage", "PayGemShop", "SpecialShop", "MistrelShop", "TradeShop"})
      .Unread({"CustomValue", "StepUp", "TicketId"})
      .Where("Type", {"Character", "MonthlyFee"})
      .Unread({"LimitCount", "IsNew", "IsShowMulti", "CustomValue", "StepUp", "TicketId", "start", "end"})
      .Where("Type", {"Pass"})
      .Unread({"IsNew", "IsShowMulti", "CustomValue", "StepUp", "TicketId", "start", "end"})
      .Where("Type", {"TimeSale"})  // each offer has a price of its own
      .Unread({"pay_type", "price_value", "LimitCount", "IsNew", "CustomValue", "StepUp", "TicketId", "start", "end"});

  Add<&ShopTimeSaleMaster::id>()
      .Named({"GroupKey"}, {"0"})
      .Filled({"RewardId", "PayType"})
      .Filled({"Weight", "LocalizeKey"})
      .Unless("PayType", {"Ads"})
      .Filled({"Price"})
      .Where("GroupKey", {"0"})  // no price of 0 can be paid, even where the first time is free
      .Filled({"Price"})
      .Row("RewardMaster.GroupKey", {"RewardId"})
      .Member<E_PayType>({"PayType"})
      .OneOf({"Gem", "Coin", "CoinStage", "Item", "Ads", "AscendPoint", "Ruby", "Mileage", "PayGem", "Free", "Energy"},
             {"PayType"})
      .Where("PayType", {"Item"})
      .Filled({"ItemId"})
      .Unless("PayType", {"Item"})
      .Unread({"ItemId"})
      .Row("ItemMaster", {"ItemId"})
      .Text("*", {"LocalizeKey"});

  MasterTable& prices = Add<&PayMaster::id>().Named({"id", "GroupId"}).WithoutGap({"GroupId"}, "Level");
  prices.Row("ItemMaster", {"Index#"});
  for (const char* part : {"1", "2", "3", "4", "5"}) {  // one that lacks item or amount would be free
    const std::string item = std::string("Index") + part, amount = std::string("Count") + part;
    prices.With(item.c_str(), {amount.c_str()}).Unless(item.c_str(), {"0"}).Filled({amount.c_str()});
  }

  Add<&BuffAdsMaster::Key>()
      .Filled({"Time", "LevelTable", "MaxLevel", "EquipSkill"})
      .Text("BuffAds_*", {"Key"})
      .Sprite("CommonIcon/*", {"Icon"})
      .Row("SimpleLevelTableMaster.GroupKey", {"LevelTable"})
      .Row("EquipSkillMaster", {"EquipSkill"});

  Add<&DailyItemRefillMaster::ItemId>().HeldItem({"ItemId"}).Filled({"RefillCount", "LimitCount"});

  Add<&MonthlyFeeMaster::Key>()
      .Filled({"Day"})
      .Text("MonthlyFeeName_*", {"Key"})
      .Row("RewardMaster.GroupKey", {"RewardDirect", "RewardDaily"})
      .Row("AccountSkillMaster.GroupId", {"AccountSkill"})
      .Row("ShopMaster", {"ShopId"})
      .SoldBy("ShopId", "MonthlyFee", "Key");

  Add<&RecoveryMaster::Key>()
      .Named({"Key"})
      .Need("Key", {"Energy", "FarmingDungeon", "Raid", "RaidCreate", "NoDieBoss"})
      .Filled({"Time", "MaxPoint", "RecoveryGem", "RecoveryGemPoint"})
      .With("RecoveryAdsPoint", {"RecoveryAdsLimit"})
      .Together("RecoveryItem", "RecoveryItemPoint")  // it would be taken for nothing
      .Row("ItemMaster", {"IconItemId", "RecoveryItem"});
}

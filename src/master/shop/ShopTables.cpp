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
/// All that was ever sold for real money. Who has paid may come for it weeks later: a product that is sold no more
/// keeps its row, with `IsShow` 0.
constexpr auto everSold = {
    "hollow_gems_1",      "hollow_gems_2",          "hollow_gems_3",      "hollow_gems_4",
    "hollow_gems_5",      "hollow_starter_pack",    "hollow_no_ads",      "hollow_explorer_pack",
    "hollow_weekly_pack", "hollow_monthly_pack",    "hollow_step_pack_1", "hollow_step_pack_2",
    "hollow_step_pack_3", "hollow_adventurer_pass", "hollow_golden_pass", "hollow_ascension_pass",
    "hollow_growth_pass", "hollow_journey_pass",    "hollow_royal_pass",  "hollow_winter_pack",
    "hollow_spring_pack", "hollow_summer_pack",     "hollow_autumn_pack"};

constexpr auto draws = {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack"};
constexpr auto drawsAndSales = {"EquipPack",       "PayEquipPack", "SkillPack",
                                "PickupSkillPack", "PaySkillPack", "TimeSale"};
/// Their windows show a price in money, and count what the store has sold.
constexpr auto forMoney = {"Limited", "Package", "Step", "Pass"};
/// These show one in items, and count what has been paid with.
constexpr auto forItems = {"EquipPack", "PayEquipPack", "SkillPack",   "PickupSkillPack", "PaySkillPack", "Character",
                           "Mileage",   "PayGemShop",   "SpecialShop", "MistrelShop",     "TradeShop"};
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
      .Unless("Type", drawsAndSales)
      .Row("RewardMaster.GroupKey", {"TargetId"})
      .Needed()
      .Where("Type", {"Limited", "Package", "Mileage", "Step", "PayGemShop", "MistrelShop", "TradeShop"})
      .Color({"icon_name"})
      .Where("Type", {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack", "Gem", "Coin",
                      "Character", "Pass", "MonthlyFee"})
      .Sprite("ItemIcon/*", {"icon_name"})
      // Each offer of a time sale has a price of its own.
      .Where("Type", {"TimeSale"})
      .Unread({"pay_type", "price_value"})
      .Unless("Type", {"TimeSale"})
      .Filled({"pay_type"})
      .Unless("Type", {"TimeSale"})
      .AndNot("pay_type", {"Ads"})
      .Filled({"price_value"})
      .Member<E_PayType>({"pay_type"})
      .Where("Type", forMoney)
      .OneOf({"Purchase"}, {"pay_type"})
      .Where("Type", forItems)
      .OneOf({"Gem", "Coin", "Item", "Ads", "AscendPoint", "Ruby", "Mileage", "PayGem", "Energy"}, {"pay_type"})
      .Where("Type", {"Gem", "Coin", "MonthlyFee"})
      .OneOf({"Purchase", "Gem", "Coin", "Item", "Ads", "AscendPoint", "Ruby", "Mileage", "PayGem", "Energy"},
             {"pay_type"})
      .Where("pay_type", {"Purchase"})
      .Filled({"purchase_key_and"})
      .OneOf(everSold, {"purchase_key_and"})
      .Need("purchase_key_and", everSold)
      .Agree("purchase_key_and", {"Type", "TargetId", "FirstReward", "Mileage", "price_value"})
      .Unless("pay_type", {"Purchase"})
      .Unread({"FirstReward", "Mileage"})
      .Where("pay_type", {"Item"})
      .Filled({"PayId"})
      .Unless("pay_type", {"Item"})
      .Unread({"PayId"})
      .Row("ItemMaster", {"PayId"})
      .Row("RewardMaster.GroupKey", {"FirstReward"})
      // Other windows show the price alone, and the store takes no tickets.
      .Unless("Type", {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack", "Gem", "Coin"})
      .Unread({"TicketId"})
      .Where("pay_type", {"Purchase"})
      .Unread({"TicketId"})
      .HeldItem({"TicketId"})
      .With("TicketId", {"TicketCount"})
      .With("TicketCount", {"TicketId"})
      .Where("Type", draws)
      .Filled({"CustomValue"})
      .Unless("Type", {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack", "Limited",
                       "Package", "Step"})
      .Unread({"CustomValue"})
      .Where("Type", {"Pass"})  // or a second try would pay again for one that hasn't come yet
      .Filled({"LimitCount"})
      .Where("Type", {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack", "TimeSale", "Gem",
                      "Coin", "Character", "MonthlyFee"})  // for sale again and again, or owned
      .Unread({"LimitCount"})
      .With("LimitCount", {"LimitType"})
      .Member<E_LimitShopConditionType>({"LimitType"})
      .Where("Type", {"TimeSale", "Character", "Pass", "MonthlyFee"})  // others list them
      .Unread({"start", "end"})
      .Where("Type", {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack", "TimeSale", "Gem",
                      "Coin", "Character", "Pass", "MonthlyFee"})
      .Unread({"IsNew"})
      .Where("Type", {"EquipPack", "PayEquipPack", "SkillPack", "PickupSkillPack", "PaySkillPack", "Character", "Pass",
                      "MonthlyFee"})
      .Unread({"IsShowMulti"})
      .Unless("Type", {"Limited", "Package", "Step"})
      .Unread({"StepUp"})
      .Row("ShopMaster", {"StepUp"})
      .Onward();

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
      .With("RecoveryItem", {"RecoveryItemPoint"})
      .With("RecoveryItemPoint", {"RecoveryItem"})  // it would be taken for nothing
      .Row("ItemMaster", {"IconItemId", "RecoveryItem"});
}

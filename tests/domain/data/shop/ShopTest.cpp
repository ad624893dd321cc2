/*
 * Checks the shop's rules and the balance of its tables. Some tests build rows in memory and pin
 * down edges: when a sale shows, when a limit starts afresh, how prices add up and who can pay
 * them. The others walk the master tables and compare worth in gems across offers, chests, packs
 * and passes, or look for broken texts in four languages. The helpers at the top turn prices into
 * text and reward groups into counts. Table loops that skip rows mostly count what they compared,
 * so that a test can't pass by having found nothing.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/data/reward/DataChestLevel.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataAccountSkill.h"
#include "domain/data/shop/DataBuffAds.h"
#include "domain/data/shop/DataMonthlyFee.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/data/timer/DataRecovery.h"
#include "domain/data/timer/DataTimeStamp.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/E_Language.h"
#include "master/define/GrowthEnums.h"
#include "master/define/ShopEnums.h"
#include "master/growth/AccountSkillMaster.h"
#include "master/item/RewardMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/shop/BuffAdsMaster.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/shop/PayMaster.h"
#include "master/shop/RecoveryMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"
#include "master/text/Localize.h"

namespace {
// Fills the first and third price slots and leaves the second alone, so the sums below also have
// to cope with a gap between slots. Without a second id the row has a single price.
Ref<PayMaster> PriceRow(int32_t level, int32_t id1, int32_t count1, int32_t id2 = 0, int32_t count2 = 0) {
  auto row = New<PayMaster>();
  row->Level = level;
  row->Index1 = id1;
  row->Count1 = count1;
  row->Index3 = id2;
  row->Count3 = count2;
  return row;
}

// Writes each item as id, "x", count and a space, in list order. Expected texts therefore end in a
// space, and they check the order of the items along with their counts.
std::string PriceText(const List<Ref<DataItem>>& items) {
  std::string text;
  for (auto& item : items) text += Format("{0}x{1} ", item->ItemId(), item->Count());
  return text;
}

// Turns down what a failed lookup or format tends to leave behind: nothing at all, "None", a text
// that opens with a bracket, a placeholder that was not filled, or "NaN".
bool IsWholeText(const std::string& text) {
  return !text.empty() && text != "None" && !text.starts_with('[') && !text.contains('{') && !text.contains("NaN");
}

// Sums the counts over all rows of the group with this type. An id of 0 takes in any target, so
// "PayGem" can be counted without knowing its id.
int32_t CountIn(int32_t group, const std::string& type, int32_t id = 0) {
  int32_t count = 0;
  for (auto& good : RewardMaster::By<&RewardMaster::GroupKey>(group)) {
    if (good->ItemType == type && (id == 0 || good->TargetId == id)) count += good->Count;
  }
  return count;
}

/// What so much money brings at the best rate of the plain gems that it can pay for.
int32_t GemsFor(int32_t money) {
  // Multiplies before it divides, so that the rate isn't cut to a whole number first, and does so
  // in 64 bits because the product can outgrow 32. With 100 gems for 1200, money of 3000 gives 100
  // * 3000 / 1200 = 250.
  int64_t most = 0;
  for (auto& row : ShopMaster::GetList()) {
    if (row->Type != "Gem" || row->price_value > money) continue;
    most = std::max(most, int64_t(CountIn(row->TargetId, "PayGem")) * money / row->price_value);
  }
  // A result of 0 would let the comparisons in the callers pass without meaning, so it fails here
  // and names the sum of money.
  EXPECT_GT(most, 0) << money;
  return int32_t(most);
}

/// How many things of this grade or a better one a thousand gems bring from such chests, at this level of theirs.
float DrawnForAThousandGems(int32_t shopId, int32_t chestLevel, int32_t grade) {
  const Ref<ShopMaster> offer = ShopMaster::Get(shopId);
  const int32_t chest = DataChestLevel(offer->TargetId, 0).GetChestIdByLevel(chestLevel);
  int32_t good = 0, all = 0;
  for (auto& row : TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(chest)) {
    all += row->Weight;
    if (row->GuideGrade >= grade) good += row->Weight;
  }
  // Draws per thousand gems times the share of the weight that is good enough. Ten draws for 300
  // gems with 5 of 100 in weight give 1000 * 10 / 300 * 0.05, or about 1.67.
  return 1000.0f * float(offer->CustomValue) / float(offer->price_value) * float(good) / float(all);
}
}  // namespace

TEST(Shop, ASaleRunsFromAfterItsStartToBeforeItsEnd) {
  Player player;
  auto row = New<ShopMaster>();
  row->IsShow = 1;
  row->price_value = 12000;
  // The two dates are written differently, one with slashes and one with dashes; the times below
  // hold only if both are understood.
  row->start = "2027/05/01 10:00:00";
  row->end = "2027-05-08 10:00:00";
  auto sale = New<DataShop>(row);
  EXPECT_EQ(sale->LocalizePrice(), "₩12,000");

  // Both ends are exclusive: the sale is still hidden in the very second of its start, shows one
  // second later, and is gone in the second of its end.
  for (auto [time, isShown] : {std::pair{DateTime(2027, 5, 1, 10, 0, 0), false},
                               {DateTime(2027, 5, 1, 10, 0, 1), true},
                               {DateTime(2027, 5, 8, 9, 59, 59), true},
                               {DateTime(2027, 5, 8, 10, 0, 0), false}}) {
    player.SkipTo(time);
    EXPECT_EQ(sale->IsShow(), isShown) << time.ToText();
  }
}

TEST(Shop, APurchaseCountsAgainstTheLimitUntilItsPeriodEnds) {
  Player player;
  auto row = New<ShopMaster>();
  row->ShopId = 7;
  // Only the first entry gets the id of the offer. The second has the same time, so a count of 2
  // anywhere below would mean that purchases of other offers are mixed in.
  List<Ref<ShopLog>> log{New<ShopLog>(), New<ShopLog>()};
  log[0]->Id = 7;
  log[0]->Ts = log[1]->Ts = DateTime(2027, 1, 9, 23, 59, 0, DateKind::Utc).UnixMs();  // a Saturday
  // Gives one digit for each limit type from 0 to 4. The loop counts in the row itself, and a new
  // DataShop is made for each type, so the digits don't depend on an earlier one.
  auto counts = [&] {
    std::string text;
    for (row->LimitType = 0; row->LimitType <= 4; ++row->LimitType) {
      text += std::to_string(New<DataShop>(row)->BuyCountForLimited(log));
    }
    return text;
  };

  player.SkipTo(DateTime(2027, 1, 9, 23, 59, 59));
  EXPECT_EQ(counts(), "00000");  // no limit
  row->LimitCount = 3;
  // The purchase drops out of one period after another: the day at midnight, the week on Monday
  // the 11th, the month on February 1st. The account limit keeps it throughout, and type 4 doesn't
  // count it even at the start.
  for (auto [time, accountDayWeekMonthOther] : {std::pair{DateTime(2027, 1, 9, 23, 59, 59), "11110"},
                                                {DateTime(2027, 1, 10), "10110"},
                                                {DateTime(2027, 1, 11), "10010"},
                                                {DateTime(2027, 2, 1), "10000"}}) {
    player.SkipTo(time);
    EXPECT_EQ(counts(), accountDayWeekMonthOther) << time.ToText();
  }
}

TEST(Shop, AnItemIsThePriceOnlyWhereTheRowIsPaidInOne) {
  Player player;
  auto row = New<ShopMaster>();
  row->PayId = 51;
  // PayId stays 51 in all cases but is the answer only for "Item". Gems and energy have fixed ids
  // of their own, and a purchase with money has no item, hence 0.
  for (auto [pay, item] : {std::pair{"Item", 51}, {"Gem", 2}, {"Energy", 10}, {"Purchase", 0}}) {
    row->pay_type = pay;
    EXPECT_EQ(New<DataShop>(row)->PriceItemId(), item) << pay;
  }
}

// Follows the hero's price to the reward groups that hold its token, and from there to the shop
// rows that sell these groups. A hero that costs 30 tokens needs a limit of 30 per account on each
// such row, since further tokens would have no use.
TEST(Shop, WhatOnlyWinsAHeroIsSoldOnce) {
  Player player;
  int32_t tokens = 0;
  for (auto& hero : ShopMaster::By<&ShopMaster::Type>("Character")) {
    for (auto& goods : RewardMaster::GetList()) {
      if (hero->PayId < 1 || goods->ItemType != "Item" || goods->TargetId != hero->PayId) continue;
      ++tokens;
      for (auto& row : ShopMaster::By<&ShopMaster::TargetId>(goods->GroupKey)) {
        const auto shop = New<DataShop>(row);
        EXPECT_EQ(shop->LimitCount(), hero->price_value) << row->Name;
        EXPECT_EQ(shop->LimitType(), E_LimitShopConditionType::Account) << row->Name;
      }
    }
  }
  EXPECT_GT(tokens, 0);
}

TEST(Shop, OnlyTheFirstOfferOfGroupZeroIsFree) {
  Player player;
  auto user = player.User();
  auto offer = New<ShopTimeSaleMaster>();
  offer->id = 4;
  offer->PayType = "CoinStage";
  offer->Price = 5;
  auto place = New<DataShop>(2001), other = New<DataShop>(2002);

  // The offer asks for stage coins, yet the first one in this place is free. The seed is the given
  // number plus the offer's id, 100 + 4.
  place->SetTimeSale(offer, user, 100);
  EXPECT_EQ(place->PayType(), E_PayType::Free);
  EXPECT_EQ(place->TimeSaleSeed(), 104);
  user->BuyTimeSale(2001);
  // The purchase changes the pay type once UpdatePayType reads it from the user. The second round
  // shows that the price is worked out from the offer's 5 again and not from the price already
  // converted.
  for (int again = 0; again < 2; ++again) {
    place->UpdatePayType(user);
    EXPECT_EQ(place->PayType(), E_PayType::CoinStage);
    EXPECT_EQ(place->Price(), user->GetStageCoinForLastWorld(5));
  }
  // Nothing was bought in place 2002, so a free offer would still be possible there; the group
  // other than 0 is what rules it out.
  offer->GroupKey = 3;
  other->SetTimeSale(offer, user, 100);
  EXPECT_EQ(other->PayType(), E_PayType::CoinStage);
}

TEST(Prices, LevelsSumUpAndTheLastServesBeyond) {
  Player player;
  auto group = New<DataPayGroup>(-1);
  EXPECT_FALSE(group->GetLevel(1));
  EXPECT_EQ(PriceText(group->GetPayItems(0, 5)), "");

  // The row for level 5 has a second item with a count of 0, which must not turn up among the
  // prices. The huge count in the last row makes a sum beyond 32 bits.
  group->SetPayMasters({PriceRow(4, 1, 1), PriceRow(5, 1, 500, 2, 0), PriceRow(6, 20, 3, 1, INT32_MAX)});
  EXPECT_EQ(PriceText(group->GetLevel(5)->PayItems()), "1x500 ");
  // Row 4 isn't charged, row 5 is charged once and row 6 twice, as it also serves the missing
  // level 7: 500 + 2 * 2147483647 = 4294967794 and 2 * 3 = 6. Items come in the order in which
  // they first appear.
  EXPECT_EQ(PriceText(group->GetPayItems(4, 6)), "1x4294967794 20x6 ");
  EXPECT_EQ(PriceText(group->GetPayItems(4, 3)), "");
}

TEST(Prices, CanBePaidOnlyFromTheirOwnBalance) {
  Player player;
  auto user = player.User();
  user->Saved().Coin = 500;
  user->Saved().FreeGem = 10;
  user->Saved().PayGem = 5;
  // Item 2 draws on free and paid gems together, 10 + 5 = 15, while 999 sees just the 5 paid ones.
  // An item named twice has to be added up first: 300 and 300 each fit into 500 coins, but 600
  // don't.
  for (auto [row, canPay] : {std::pair{PriceRow(1, 1, 500, 2, 15), true},
                             {PriceRow(1, 1, 500, 2, 16), false},
                             {PriceRow(1, 999, 5), true},
                             {PriceRow(1, 999, 6), false},
                             {PriceRow(1, 1, 300, 1, 300), false},
                             {PriceRow(1, 8, 1), false}}) {
    auto pay = New<DataPay>(row);
    EXPECT_EQ(pay->CanPay(user), canPay) << PriceText(pay->PayItems());
  }
  // Tells what the user owns of the items asked for, not their price, and keeps an item that he
  // has none of. A price without a row, as on the next line, can be paid by anyone.
  EXPECT_EQ(PriceText(New<DataPay>(PriceRow(1, 2, 99, 8, 1))->GetHasItems(user)), "2x15 8x0 ");
  EXPECT_TRUE(New<DataPay>(-1)->CanPay(user));
}

TEST(Shop, AnOfferIsCheaperByWhatItSaysAndNeverDearer) {
  Player player;
  auto goodsOf = [](int32_t group) { return RewardMaster::By<&RewardMaster::GroupKey>(group); };
  // Takes only groups with a single thing in them, since the price of a bundle can't be split
  // among its goods.
  std::vector<std::pair<Ref<RewardMaster>, int32_t>> usual;  // with their price
  for (auto& row : ShopMaster::GetList()) {
    const auto goods = goodsOf(row->TargetId);
    if (row->pay_type.ends_with("Gem") && goods.size() == 1) usual.emplace_back(goods[0], row->price_value);
  }

  int32_t compared = 0;
  for (auto& offer : ShopTimeSaleMaster::GetList()) {
    if (offer->PayType != "Gem") continue;
    const Ref<RewardMaster> sold = goodsOf(offer->RewardId)[0];
    const int32_t before = compared;
    auto expectCheaper = [&](int32_t gems, int32_t count) {
      // Scales the usual price to the offered count and takes off the stated discount; the half
      // gem leaves room for rounding. If 10 cost 100 gems, then 5 at 20 percent off may cost 40
      // but not 41.
      const float elsewhere = float(gems) * float(sold->Count) / float(count);
      EXPECT_LT(float(offer->Price), elsewhere * (1 - float(offer->DiscountRate) * 0.01f) + 0.5f) << offer->id;
      ++compared;
    };
    for (auto& [goods, gems] : usual) {
      if (goods->ItemType == sold->ItemType && goods->TargetId == sold->TargetId) expectCheaper(gems, goods->Count);
    }
    const auto refill = RecoveryMaster::Get(sold->ItemType);
    if (refill) expectCheaper(refill->RecoveryGem, refill->RecoveryGemPoint);
    // A discount is a claim about another price, so at least one must have been found for this
    // very offer. Without a discount the offer may be the only source.
    if (offer->DiscountRate > 0) EXPECT_GT(compared, before) << offer->id << " is sold nowhere else";
  }
}

TEST(Shop, ADearerChestBringsMoreRareAndEpicThingsForItsGems) {
  Player player;
  constexpr int32_t rare = 3, epic = 4;
  struct Case {
    int32_t dear, plain;
    bool sharesLevel;
  };
  // The first two dear chests are held at level 1 while the plain one climbs to its highest level,
  // so they must win even against a fully grown rival. The third pair is compared level by level.
  for (auto [dear, plain, sharesLevel] : {Case{1201, 1003, false}, {1301, 1103, false}, {1112, 1103, true}}) {
    const int32_t levels = DataChestLevel(ShopMaster::Get(plain)->TargetId, 0).MaxLevel();
    for (int32_t level = 1; level <= levels; ++level) {
      for (int32_t grade : {rare, epic}) {
        EXPECT_GT(DrawnForAThousandGems(dear, sharesLevel ? level : 1, grade),
                  DrawnForAThousandGems(plain, level, grade))
            << dear << " beside " << plain << " at level " << level << ", grade " << grade;
      }
    }
  }
}

/// Both lie side by side in the flash sale.
TEST(Shop, WhatADungeonPaysCostsNoMoreThanItsKey) {
  Player player;
  // Looks at flash offers for gems and the first thing in each, and gives the price of a single
  // one. An empty result means that the thing isn't sold there, which is different from a price of
  // 0.
  auto priceOfOne = [](int32_t itemId) -> std::optional<double> {
    for (auto& offer : ShopTimeSaleMaster::By<&ShopTimeSaleMaster::PayType>("Gem")) {
      const auto sold = RewardMaster::By<&RewardMaster::GroupKey>(offer->RewardId).First();
      if (sold->TargetId == itemId) return double(offer->Price) / sold->Count;
    }
    return std::nullopt;
  };
  int32_t compared = 0;
  for (auto& level : DungeonBattleMaster::By<&DungeonBattleMaster::Index>(1)) {
    const auto key = priceOfOne(level->EntryItem);
    // Stops the test here, because the key's price is read through the optional further down.
    ASSERT_TRUE(key) << level->Key;
    for (auto [prize, count] :
         {std::pair(level->RewardItemId, level->RewardMax), std::pair(level->RewardItemId2, level->RewardMax2)}) {
      const auto price = prize > 0 ? priceOfOne(prize) : std::nullopt;
      if (!price) continue;
      // If a key costs 60 gems and the dungeon pays at most 3 of the prize, one prize may cost 20.
      // Dearer, and buying the key would beat buying the prize beside it.
      EXPECT_LE(*price, *key / count) << prize;
      ++compared;
    }
  }
  EXPECT_GT(compared, 0);
}

TEST(Shop, APackHoldsTheGemsThatItsMoneyBuysAndMore) {
  Player player;
  int32_t packs = 0;
  for (auto& pack : ShopMaster::GetList()) {
    const bool isPack = pack->Type == "Package" || pack->Type == "Limited" || pack->Type == "Step";
    if (!isPack || pack->Name == "No ads") continue;  // whose worth isn't in its gems
    EXPECT_GE(CountIn(pack->TargetId, "PayGem"), GemsFor(pack->price_value)) << pack->ShopId;
    ++packs;
  }
  EXPECT_GT(packs, 0);
}

TEST(Shop, APassBringsMoreThanTheGemsThatItsMoneyBuys) {
  Player player;
  // The gem value of one thing with id 1001 or 1002: a thirtieth of what offer 1003 costs, rounded
  // down.
  const int32_t chest = ShopMaster::Get(1003)->price_value / 30;
  for (auto& pass : EventPassMaster::GetList()) {
    int32_t first = 0, second = 0;
    const auto worth = [&](int32_t reward) {
      return CountIn(reward, "Gem") + chest * (CountIn(reward, "Item", 1001) + CountIn(reward, "Item", 1002));
    };
    // Adds up both reward tracks over all steps of the pass, as each track is sold under its own
    // shop id. A track whose id is 0 isn't compared.
    for (auto& step : EventPassRewardMaster::By<&EventPassRewardMaster::GroupKey>(pass->Key)) {
      first += worth(step->RewardGold);
      second += worth(step->RewardGold2);
    }
    if (pass->ShopId) EXPECT_GT(first, GemsFor(ShopMaster::Get(pass->ShopId)->price_value)) << pass->Key;
    if (pass->ShopId2) EXPECT_GT(second, GemsFor(ShopMaster::Get(pass->ShopId2)->price_value)) << pass->Key;
  }
}

TEST(Shop, EveryRowOfItsTablesReadsWellInEveryLanguage) {
  Player player;
  auto user = player.User();
  for (auto language : {E_Language::Kor, E_Language::Eng, E_Language::Jpn, E_Language::Chn}) {
    Localize::SetLanguage(language);
    SCOPED_TRACE(ToText(language));
    for (auto& row : ShopMaster::GetList()) {
      auto shop = New<DataShop>(row);
      // These rows get their goods from an offer, so they are read in the next loop, where
      // SetTimeSale has filled the place.
      if (shop->ShopItemType() == E_ShopItemType::TimeSale) continue;
      EXPECT_PRED1(IsWholeText, shop->Name()) << row->ShopId;
      // The dash lets an empty description through, while a leftover placeholder or "NaN" in the
      // description or the price still fails.
      EXPECT_PRED1(IsWholeText, "-" + shop->Desc() + shop->LocalizePrice()) << row->ShopId;
    }
    for (auto& row : ShopTimeSaleMaster::GetList()) {
      auto place = New<DataShop>(2002);
      place->SetTimeSale(row, user, 1);
      EXPECT_PRED1(IsWholeText, place->Name());
      EXPECT_GT(place->Price(), 0) << row->id;
    }
    for (auto& row : PayMaster::GetList()) {
      for (auto& item : New<DataPay>(row)->PayItems()) EXPECT_PRED1(IsWholeText, item->Name()) << row->id;
    }
    for (auto& row : MonthlyFeeMaster::GetList()) {
      auto pass = New<DataMonthlyFee>(row);
      EXPECT_PRED1(IsWholeText, pass->Name());
      EXPECT_FALSE(pass->RewardDirect()->Rewards().empty() || pass->RewardDaily()->Rewards().empty()) << row->Key;
    }
    for (auto& row : AccountSkillMaster::GetList()) {
      auto bonus = New<DataAccountSkill>(row);
      EXPECT_PRED1(IsWholeText, bonus->Desc());
      EXPECT_TRUE(bonus->SkillType() != E_AccountSkill::Exp && bonus->SkillType() != E_AccountSkill::PatrolBonus)
          << row->id << " would be sold, but no rule counts it";
    }
    for (auto& row : BuffAdsMaster::GetList()) {
      // The two ends of the level range are the likeliest to run out of a formula or a table.
      for (int32_t level : {1, row->MaxLevel}) {
        auto buff = New<DataBuffAds>(row->Key, level);
        EXPECT_PRED1(IsWholeText, buff->Name());
        EXPECT_PRED1(IsWholeText, buff->Desc());
        EXPECT_TRUE(buff->NeedExp() > 0 && buff->NeedExp() < 1'000'000'000) << row->Key;
      }
    }
    for (auto& row : ContentsControlMaster::GetList()) {
      auto lock = New<DataContentsControl>(row, user);
      EXPECT_PRED1(IsWholeText, lock->Message()) << row->Contents;
      // Here "None" is a valid answer for a lock without such a message, so it is let through
      // before the check that would refuse it.
      if (lock->UnlockMessage() != "None") EXPECT_PRED1(IsWholeText, lock->UnlockMessage()) << row->Contents;
    }
  }
  // The loop leaves Chinese set. English is put back so that the choice doesn't reach beyond this
  // test.
  Localize::SetLanguage(E_Language::Eng);
  for (auto& row : TimeStampMaster::GetList()) EXPECT_GT(New<DataTimeStamp>(row)->RequireTime, 0) << row->StampType;
  for (auto& row : RecoveryMaster::GetList()) EXPECT_GT(New<DataRecovery>(row->Key)->Master()->Time, 0) << row->Key;
}

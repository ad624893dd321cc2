/*
 * Plays the shop, from chests, time sale and packages to the smaller shops and the store, and
 * checks that things cost what they show, come once and outlast a restart. Tests work in three
 * ways: by taps in an open shop, by a purchase run directly with BuyRow while its questions are
 * answered, and by reading master tables row by row. LeavePending makes a purchase that is paid
 * but not delivered, which a later purchase then has to finish. Limits and periods hang on the
 * game's clock, so tests move it with Skip and Restart.
 */
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BuffAdsManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/store/IAPManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "domain/userdata/treasure/ChestDraw.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "engine/net/Network.h"
#include "engine/ui/input/Pointer.h"
#include "framework/input/BackKeyBlocker.h"
#include "framework/network/ConnectingCounter.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/item/ChestLevelMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/shop/ShopTimeSaleMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "tools/testplayer/TestPlayer.h"
#include "ui/reward/odds/TreasureGroupProbPopup.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"
#include "ui/shop/ShopGame.h"
#include "ui/shop/ShopPanelPackageCarousel.h"
#include "ui/shop/ShopProcess.h"
#include "ui/shop/SpecialShopPopup.h"

namespace {
// Runs a row's purchase without the shop's page. The task is handed back unfinished, so a caller
// can answer the questions and the store's sheet before awaiting it.
Task<ShopProcessBase::Result> BuyRow(int32_t shopId, bool isFast = true) {
  return ShopProcessBase::Create(New<DataShop>(shopId))->ProcessAsync(isFast);
}

/// Begins a period of the time sale whose only offer is the first that is paid so.
void OfferOnly(const std::string& payType) {
  const auto offer =
      ShopTimeSaleMaster::GetList().Find([&](auto& row) { return row->GroupKey == 1 && row->PayType == payType; });
  PlaySession::CurrentUser()->SetPickTimeSalesItems({offer->id});
  const auto stamps = New<UserTimeStampUseCase>();
  const auto stamp = stamps->GetModel(E_TIMESTAMP::SHOP_TIME_SALE);
  // Starts the period now, so that the pick set above stays on offer when the shop is opened.
  stamp->Stamp();
  stamps->Update(stamp);
}

/// Pays for it behind the game's back.
Ref<StoreProduct> LeavePending(ShopGame& game, const std::string& productId) {
  const auto product = App::IAP()->GetProduct(productId);
  // Goes straight to the platform's store, past the process that hands over goods, and so leaves
  // the product pending with its receipt.
  App::Firebase()->Platform()->Store->Purchase(product);
  game.AnswerDevice("buy");
  game.WaitUntil([&] { return App::IAP()->IsPendingProduct(product); });
  return product;
}

/// Where it shows, be it only in part.
void TapPackage(ShopGame& game, const std::string& section, int32_t index) {
  for (auto& package : game.Find(section)->GetAllBelow<ShopPanelPackageCarouselItem>()) {
    if (!package->IsVisible() || package->Index() != index) continue;
    game.Reveal(package->GetNode());
    Pointer::Tap(*game.Sight().TryReach(*package->GetNode().Find("name")));  // not a reward, which explains itself
  }
  game.Settle();
}
}  // namespace

TEST(ShopWindow, OneTapOpensTheChestsThatTicketsPayForAndGemsAreAskedFor) {
  ShopGame game;
  game.SetGems(0);
  game.SetHeld(1001, 13);
  game.OpenShop();
  EXPECT_EQ(game.TextOf("gearCard[0]/cost"), "1");
  // 13 tickets: the card for ten takes 10 and leaves 3, then the single card offers all 3 in one
  // tap. The count of opened chests is 13 - 3 = 10, then 13 - 0 = 13.
  for (auto [card, cost, left] : {std::tuple{"gearCard[1]", "10", 3}, {"gearCard[0]", "3", 0}}) {
    EXPECT_EQ(game.TextOf(Format("{0}/cost", card)), cost);
    EXPECT_EQ(game.TextOf(Format("{0}/name", card)), std::string("Gear Chest ×") + cost);
    game.DoubleTap(card);
    game.TakeGoods();
    EXPECT_EQ(game.Held(1001), left);
    EXPECT_EQ(game.User().GachaEquipCount(), 13 - left);
  }
  EXPECT_EQ(game.TextOf("gearLevel/exp"), "13/20");
  EXPECT_EQ(game.TextOf("gearCard[0]/cost"), "Buy 30");
  EXPECT_EQ(game.TextOf("gearCard[0]/name"), "Gear Chest");

  game.Tap("gearCard[0]");
  game.Tap("pay");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::SYSTEM_ERROR_NOT_ENOUGH_GEM)));
  game.Tap("ok");
  const auto isGrey = [&](std::string card) { return game.Find(card + "/cost")->Get<Button>()->IsGrey(); };
  EXPECT_TRUE(isGrey("gearCard[0]"));
  // The open page has to notice gems that came from elsewhere. 30 pay for one chest, so the card
  // for ten stays grey.
  game.SetGems(30);  // bought on another page
  game.Wait(1.1);
  EXPECT_TRUE(!isGrey("gearCard[0]") && isGrey("gearCard[1]"));
  game.Restart();
  EXPECT_EQ(game.User().GachaEquipCount(), 13);
  EXPECT_EQ(game.Held(1001), 0);
}

TEST(ShopWindow, ItsTabIsMarkedWhileTicketsForChestsAreHeld) {
  ShopGame game(Starts::LateBattle);
  // The mark is hidden while the shop is open, so the test goes to the battle tab to look. Opening
  // the shop alone must not clear it; using the last ticket does.
  const auto isMarkedOutside = [&] {
    game.Tap("battleTab");
    game.Wait(1.5);
    Starts::SkipStory(game);
    return game.Shows("shopTab/new");
  };
  for (int32_t chests : {1001, 1002}) game.SetHeld(chests, 0);
  game.OpenShop();
  EXPECT_FALSE(isMarkedOutside());
  game.SetHeld(1001, 1);
  EXPECT_TRUE(isMarkedOutside());
  game.OpenShop();
  EXPECT_FALSE(game.Shows("shopTab/new"));
  EXPECT_TRUE(isMarkedOutside());  // after a look only
  game.OpenShop();
  game.Tap("gearCard[0]");
  game.TakeGoods();
  EXPECT_FALSE(isMarkedOutside());
}

TEST(ShopWindow, DrawsAgainFromTheRewardsAndPaysTheChestLevelOnce) {
  ShopGame game;
  game.SetHeld(1001, 20);
  game.OpenShop();
  game.Tap("gearCard[1]");
  game.Wait(6);
  game.Tap("again[0]");
  // Two draws of ten use up the 20 tickets. From here a further draw costs gems, and the game must
  // ask before it takes the first of them.
  game.WaitUntil([&] { return game.User().GachaEquipCount() == 20; });
  EXPECT_EQ(game.Held(1001), 0);
  game.User().AddGem(1000, false);
  const int32_t gems = game.User().Gem();
  game.Wait(6);
  game.Tap("again[0]");
  game.WaitUntil([&] { return game.Shows("pay"); }, 10, "the question before the first gems");
  EXPECT_EQ(game.User().Gem(), gems);
  game.Back();

  // 20 opened chests fill the first level of the chest. Its reward is 5 tickets, and a double tap
  // must not make it 10.
  ASSERT_TRUE(game.Shows("gearLevel/due"));
  game.DoubleTap("gearLevel/reward");
  game.TakeGoods();
  EXPECT_EQ(game.Held(1001), 5);
  EXPECT_FALSE(game.Shows("gearLevel/due"));
}

TEST(ShopWindow, EachChestDrawsFromTheGroupThatItsOddsOpenAt) {
  ShopGame game;
  game.User().AddGem(1'000'000, true);
  const auto groupDrawn = [&](int32_t shopId) {
    return game.Await(BuyRow(shopId)).RewardItems[0]->TreasureData()->TreasureId;
  };
  EXPECT_EQ(groupDrawn(1111), 2101) << "only the plain skill chest has a first draw";
  // The featured draw before may have counted as a skill chest; back at 0, the plain one stands
  // before its first draw again, and both its odds and its result are group 1100.
  game.User().Saved().GachaSkillCount = 0;
  TreasureGroupProbPopup::OpenFor(New<DataShop>(1101)->TargetId()).Forget();
  game.Wait(0.5);
  EXPECT_EQ(game.TextOf("odds/title"), Localize::Get("Treasure_1100"));
  EXPECT_EQ(game.TextOf("odds/grade[0]/chance"), "100.0%");
  game.Back();
  game.Wait(0.5);
  EXPECT_EQ(groupDrawn(1101), 1100);

  // The skill chest's level counts for the featured one, and the gear chest's for no other.
  for (int64_t opened : {0, 20, 100, 300, 900}) {
    // Experience adds up over the rounds: 0, 40, 240, 840, 2640 for chest 1000 and 0, 20, 120,
    // 420, 1320 for chest 2000, besides what the draws may add. Because the two differ, a chest
    // that went by the wrong level would show.
    ChestDraw(1000).AddExp(2 * opened);
    ChestDraw(2000).AddExp(opened);
    for (int32_t shopId : {1001, 1101, 1111, 1201, 1301}) {
      TreasureGroupProbPopup::OpenFor(New<DataShop>(shopId)->TargetId()).Forget();
      game.Wait(0.5);
      // Read before the draw, which may itself raise the chest's level and with it the group.
      const std::string level = game.TextOf("odds/title"), firstChance = game.TextOf("odds/grade[0]/chance");
      game.Back();
      game.Wait(0.5);
      ASSERT_FALSE(game.Shows("odds/title"));
      const int32_t group = groupDrawn(shopId);
      EXPECT_EQ(level, Localize::Get(Format("Treasure_{0}", group))) << shopId;
      // Weights are tenths of a percent: 1000 reads 100.0%, 125 reads 12.5%.
      const int32_t weight = TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(group)[0]->Weight;
      EXPECT_EQ(firstChance, Format("{0:N1}%", weight / 10.0)) << group;
    }
  }
  EXPECT_EQ(ChestDraw(5000).TreasureGroupId, 2105);
}

TEST(ShopWindow, TheOddsAndGradesOfEachThingAreThoseThatAreRolled) {
  ShopGame game;
  constexpr int draws = 40'000;
  for (auto& level : ChestLevelMaster::GetList()) {
    std::map<std::string, double> shown, rolled;
    std::map<std::string, int32_t> grades;
    // Counted by kind and id first, so that names and cards are looked up once for each thing and
    // not for each of the 40,000 draws.
    std::map<std::pair<int32_t, int32_t>, int> counts;
    for (auto& line : TreasureProbDetailPopup::OddsOf(level->TreasureGroupId)) {
      shown[line.Name] += line.Prob;
      grades[line.Name] = line.Grade;
    }
    for (auto& box : TreasureGenerateSystem::GenerateByGroupId(level->TreasureGroupId, draws))
      ++counts[{box->ItemType, box->ItemId}];
    for (auto& [thing, count] : counts) {
      const double share = double(count) / draws;
      if (E_ItemType(thing.first) == E_ItemType::Equip) {
        rolled[Localize::GetName(EquipMaster::Get(thing.second))] += share;
        continue;
      }
      auto card = New<DataMainSkill>(thing.second, 0, 0);
      rolled[card->Name()] += share;
      EXPECT_EQ(grades[card->Name()], card->Grade()) << card->Name() << " in " << level->TreasureGroupId;
    }

    double sum = 0;
    for (auto& [name, chance] : shown) {
      sum += chance;
      // Five standard deviations and two draws of slack. For a chance of 1%, 5 × sqrt(0.01 /
      // 40000) = 0.0025 and 2 / 40000 = 0.00005, so 0.745% to 1.255% passes.
      EXPECT_NEAR(rolled[name], chance, 5 * std::sqrt(chance / draws) + 2.0 / draws)
          << name << " in " << level->TreasureGroupId;
    }
    EXPECT_NEAR(sum, 1, 1e-6);
    // The loop above has entered each shown name in rolled, with 0 where it was never drawn. A
    // larger size can thus come only from a thing that is rolled and not shown, so this check has
    // to follow the loop.
    EXPECT_EQ(rolled.size(), shown.size()) << "something is rolled that isn't shown";
  }
}

TEST(ShopWindow, TheTimeSaleIsFreeOnceKeepsOverARestartAndTurnsWhileOpen) {
  ShopGame game;
  game.OpenShop();
  const auto picks = game.User().PickTimeSaleItems().Items();
  ASSERT_EQ(picks.size(), 6u);
  EXPECT_EQ(game.TextOf("offer[0]/offerCost"), "Free");
  game.DoubleTap("offer[0]/offerCost");
  game.TakeGoods();
  EXPECT_EQ(game.User().TimeSaleItems().Items(), std::vector{2001});

  game.Restart(TimeSpan::FromHours(1));
  game.OpenShop();
  EXPECT_EQ(game.User().PickTimeSaleItems().Items(), picks);
  EXPECT_NE(game.TextOf("offer[0]/offerCost"), "Free");

  // With the hour before, the period has run out while the page is open, which must then turn by
  // itself: a free offer again and nothing bought.
  game.Skip(TimeSpan::FromHours(3));
  game.Wait(1);
  EXPECT_TRUE(game.User().TimeSaleItems().empty());
  EXPECT_EQ(game.TextOf("offer[0]/offerCost"), "Free");
}

TEST(ShopWindow, WhoOnlyLooksAtItNeedsNoNetwork) {
  ShopGame game(Starts::FirstWorldBattle);
  Network::SetSignal(Network::Signal::None);
  game.OpenShop();
  EXPECT_TRUE(game.Shows("offer[0]/offerCost"));
  // Picks made without a network have to be kept all the same, or the restart would show others.
  const auto picks = game.User().PickTimeSaleItems().Items();
  game.Tap("battleTab");
  Network::SetSignal(Network::Signal::Good);
  game.Restart();
  EXPECT_EQ(game.User().PickTimeSaleItems().Items(), picks);
}

TEST(ShopWindow, AnOfferKeepsItsPriceWhileThePlayerGoesOn) {
  ShopGame game(Starts::LatePlayer);
  game.OpenShop();
  const auto offer =
      ShopTimeSaleMaster::GetList().Find([](auto& row) { return row->GroupKey == 1 && row->PayType == "CoinStage"; });
  const auto priceNow = [&] {
    // A new slot at each call, so an equal price comes from what is kept for the period and not
    // from an old slot.
    const auto slot = New<DataShop>(2002);
    slot->SetTimeSale(offer, PlaySession::CurrentUser(), 0);
    return slot->Price();
  };
  const int32_t price = priceNow();
  game.User().Saved().LastWorld = game.User().LastWorld() + 1;
  EXPECT_EQ(priceNow(), price);
  game.Skip(TimeSpan::FromHours(5));
  game.Wait(1);
  EXPECT_GT(priceNow(), price) << "with the next period";
}

TEST(ShopWindow, AnOfferCostsWhatItShowsAlsoWhenThePeriodEndsDuringTheQuestion) {
  ShopGame game(Starts::LatePlayer);
  OfferOnly("CoinStage");
  game.User().AddCoin(1'000'000'000);
  game.OpenShop();
  // stoll stops at the first character that is no digit, so the label has to be a plain number.
  const int64_t price = std::stoll(game.TextOf("offer[0]/offerCost")), coins = game.User().Coin();
  const int32_t gems = game.User().Gem();
  game.Tap("offer[0]/offerCost");
  // The period ends under the open question. The price and the goods stay those of the offer that
  // was asked about, and the purchase must not be entered in the new period.
  game.Skip(TimeSpan::FromHours(5));
  game.Tap("pay");
  game.TakeGoods();
  EXPECT_EQ(game.User().Coin(), coins - price);
  EXPECT_EQ(game.User().Gem(), gems + 30);
  EXPECT_TRUE(game.User().TimeSaleItems().empty()) << "the new period begins untouched";
}

TEST(ShopWindow, NoSaveKeepsTheGoodsOfAnOfferThatIsStillOnSale) {
  ShopGame game(Starts::LatePlayer);
  OfferOnly("CoinStage");
  game.User().AddCoin(1'000'000'000);
  game.OpenShop();
  const int32_t gems = game.User().FreeGem();
  int savesWithGoods = 0;
  const auto look = [&] {
    // Called before a save, this reads what the save before it has written; the last call below
    // covers the final one. A save with the goods must also hold the offer as bought, or a kill at
    // that moment would let it be bought again.
    const auto kept = RepositoryStoreLocal::Load()->UserData;
    if (kept->FreeGem == gems) return;
    ++savesWithGoods;
    EXPECT_EQ(kept->TimeSaleItems.size(), 1u);
  };
  const Subscription beforeEachSave = RepositoryStoreLocal::OnSaving().Subscribe(look);
  game.Tap("offer[0]/offerCost");
  game.Tap("pay");
  game.TakeGoods();
  look();
  EXPECT_GT(savesWithGoods, 0);
}

TEST(ShopWindow, LimitsOfTheSmallerShopsGoByTheCalendar) {
  struct Case {
    int32_t ShopId;
    int64_t HoursStillSoldOut;  // from Wednesday the 6th, 03:00
  };
  // 20 hours lead to Wednesday 23:00, 116 to Sunday 23:00 and 620 to the 31st, 23:00. Two hours
  // more cross into the next day, week and month, where the row is for sale again.
  for (auto [shopId, hours] : {Case{7301, 20}, {7201, 116}, {7003, 620}}) {
    ShopGame game;
    game.User().AddMileage(100'000);
    for (int32_t item : {12, 50}) game.Give(item, 1000);
    const auto row = New<DataShop>(shopId);
    const auto open = [&] { game.Open<SpecialShopPopup>("", "", "", List<Ref<DataShop>>{row}, 0); };
    // Logs all purchases but the last one allowed, so that the one made by hand reaches the limit.
    for (int32_t i = 1; i < row->LimitCount(); ++i) game.User().AddShopLog(row);
    open();
    game.DoubleTap("row");
    game.Tap("pay");
    game.TakeGoods();
    EXPECT_TRUE(game.Shows("soldOut")) << shopId;
    game.Back();
    game.Wait(0.5);
    EXPECT_FALSE(game.Shows("row"));

    game.Restart(TimeSpan::FromHours(hours));
    open();
    game.Tap("row");
    EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::PackageLimitCountOver))) << shopId;
    game.Tap("ok");
    game.Skip(TimeSpan::FromHours(2));
    game.Tap("row");
    EXPECT_TRUE(game.Shows("pay")) << shopId;
  }
}

TEST(ShopWindow, ItsRowsFitHowTheirLimitsAreCounted) {
  ShopGame game;
  using enum E_ShopItemType;
  std::set<E_ShopItemType> onSale;
  for (auto& master : ShopMaster::GetList()) {
    const auto row = New<DataShop>(master);
    const E_ShopItemType type = row->ShopItemType();
    if (master->IsShow == 1) onSale.insert(type);
    if (row->LimitCount() == 0) continue;
    if (type == Package || type == Limited || type == Step)
      EXPECT_EQ(row->PayType(), E_PayType::Purchase) << row->ShopId();
  }
  // Monthly limits are counted from the log, so entries must last for the longest month.
  EXPECT_GE(GlobalConfigMaster::GetInt(E_GlobalConfig::CleanMileageLogDay), 31);
  for (auto type : {TimeSale, EquipPack, PayEquipPack, SkillPack, PickupSkillPack, PaySkillPack, Gem, Coin, Limited,
                    Package, Step, Character, Pass, Mileage, MonthlyFee, PayGemShop, MistrelShop, TradeShop}) {
    EXPECT_TRUE(onSale.contains(type)) << ToText(type);
  }
}

TEST(ShopWindow, GemsThatCountAsPaidAreShownAsSuch) {
  const ShopGame game;
  const auto check = [](int32_t group) {
    // Goods bought with money may hold no item of the plain Gem type, neither in the usual reward
    // nor in that of the first purchase or of a pass.
    for (auto& reward : New<DataRewardGroup>(group)->Rewards()) EXPECT_NE(reward->ItemType(), E_ItemType::Gem) << group;
  };
  for (auto& master : ShopMaster::GetList()) {
    const auto row = New<DataShop>(master);
    if (row->PayType() != E_PayType::Purchase) continue;
    check(row->TargetId());
    check(row->FirstRewardForPurchase());
  }
  for (auto& pass : MonthlyFeeMaster::GetList()) {
    check(pass->RewardDirect);
    check(pass->RewardDaily);
  }
}

TEST(ShopWindow, APackageTellsTheOddsOfTheChestsInIt) {
  ShopGame game(Starts::FirstWorldBattle);
  game.OpenShop();
  game.Tap("packTab");
  for (int32_t page = 0; page < 2; ++page) {
    game.Tap("limited/next");
    game.Wait(1);
  }
  game.Tap("limited/odds");
  game.Tap("choice[1]");
  EXPECT_TRUE(game.Shows("things/chance"));
}

TEST(ShopWindow, ATapOnAPackageThatStandsAsideOnlyBringsItToTheFront) {
  ShopGame game(Starts::FirstWorldBattle);
  game.OpenShop();
  game.Tap("packTab");
  // The same tap twice: package 1 first stands aside and just comes to the front, then it opens
  // its popup.
  for (bool isInFront : {false, true}) {
    TapPackage(game, "limited", 1);
    game.Wait(1);
    EXPECT_EQ(App::Popup()->IsPopup(), isInFront);
  }
}

TEST(ShopWindow, APackageIsBoughtInItsTurnAndOnceAndACancelledOneGivesNothing) {
  ShopGame game(Starts::FirstWorldBattle);
  const int32_t gems = game.User().PayGem();
  game.OpenShop();
  game.Tap("packTab");
  game.Tap("steps/next");
  game.Wait(1);
  TapPackage(game, "steps", 1);
  game.Tap("buy");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::ErrorShopNeedToStep)));
  game.Tap("ok");

  for (const char* answer : {"cancel", "buy"}) {
    // Checked at the start of each round, so in the second it shows that the cancelled purchase
    // gave nothing.
    EXPECT_EQ(game.User().PayGem(), gems);
    game.Tap("regular/Weekly Pack");
    game.TapAndGo("buy");
    game.AnswerDevice(answer);
    game.Settle();
    if (game.Shows("ok")) game.Tap("ok");
  }
  game.TakeGoods();
  EXPECT_EQ(game.User().PayGem(), gems + 1100);
  game.Tap("regular/Weekly Pack");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::PackageLimitCountOver)));
  game.Tap("ok");
  EXPECT_TRUE(game.Shows("regular/soldOut"));
  // Five days from Wednesday the 6th is a Monday, when the weekly limit starts again.
  game.Skip(TimeSpan::FromDays(5));
  game.Wait(5);
  EXPECT_FALSE(game.Shows("regular/soldOut")) << "a new week has begun";
  game.Tap("regular/Weekly Pack");
  EXPECT_TRUE(game.Shows("buy"));
}

TEST(ShopWindow, ThePackOfTheSeasonTellsHowLongItIsOnSaleAndGoesWithIt) {
  ShopGame game;
  auto onSale = [] {
    std::vector<int32_t> ids;
    for (int32_t id = 4201; id <= 4240; ++id) {
      if (New<DataShop>(ShopMaster::Get(id))->IsShow()) ids.push_back(id);
    }
    return ids;
  };
  EXPECT_EQ(onSale(), std::vector{4201});
  game.OpenShop();
  game.Tap("packTab");
  for (int card = 0; card < 3; ++card) {
    game.Tap("limited/next");
    game.Wait(0.7);
  }
  EXPECT_TRUE(game.Shows("limited/Winter Pack"));
  EXPECT_EQ(New<DataShop>(ShopMaster::Get(4201))->GetEndTime(), "16d");
  game.Skip(TimeSpan::FromDays(16));
  EXPECT_EQ(onSale(), std::vector<int32_t>());
  // The open page still shows the pack, so it can be tapped; the sale itself has to be refused.
  for (const char* control : {"limited/Winter Pack", "buy"}) game.Tap(control);
  EXPECT_TRUE(game.Shows(Localize::Get("ShopSaleOver"))) << "the page has been open since before";
  // The days add up: 16 + 74 = 90, then 180, 272 and 365, a year after the start, when the winter
  // pack has the next row.
  for (auto [days, id] : {std::pair{74, 4211}, {90, 4221}, {92, 4231}, {93, 4202}}) {
    game.Skip(TimeSpan::FromDays(days));
    EXPECT_EQ(onSale(), std::vector{id});
  }
}

/// Each year has a row of its own, and the store one product for all.
TEST(ShopWindow, ThePackOfTheSeasonIsSoldOnceInEachYear) {
  ShopGame game;
  for (int32_t id : {4201, 4202}) {
    auto isSoldOut = [id] { return New<ShopPackageCarouselData>(New<DataShop>(id))->IsSoldOut(); };
    EXPECT_FALSE(isSoldOut()) << id;
    // Both rounds deliver the same product, so the date alone tells for which year's row it
    // counts.
    PurchaseDelivery::Give("hollow_winter_pack", Format("paid for {0}", id), false);
    EXPECT_TRUE(isSoldOut()) << id;
    game.Skip(TimeSpan::FromDays(365));
  }
}

TEST(ShopWindow, ASecondTryFinishesAPaidPackageAndSellsNoOther) {
  ShopGame game(Starts::FirstWorldBattle);
  const int32_t gems = game.User().PayGem();
  game.OpenShop();
  game.Tap("packTab");
  const auto product = LeavePending(game, "hollow_weekly_pack");

  game.Tap("regular/Weekly Pack");
  game.Tap("buy");
  game.Tap("ok");
  // The receipt goes once the pending goods are delivered. The try to buy must end there, with no
  // second payment and the goods given once.
  game.WaitUntil([&] { return !product->HasReceipt; });
  game.Wait(1);
  ASSERT_FALSE(Scenes::FindFirst<DeviceSheet>()) << "the store asks for money again";
  game.TakeGoods();
  EXPECT_EQ(game.User().PayGem(), gems + 1100);
  EXPECT_EQ(game.User().GetPurchaseCount(4002), 1);
}

TEST(ShopWindow, WhoHasPaidWhileTheServerIsAwayPlaysOnIsAskedForNoMoreAndGetsTheGoodsLater) {
  ShopGame game(Starts::FirstWorldBattle);
  game.OpenShop();
  const int32_t gems = game.User().PayGem();
  const auto answer = [&](const char* text, const char* button) {
    game.WaitUntil([&] { return game.Shows(Localize::Get(text)); }, 90, text);
    game.TapAndGo(button);
  };
  Network::SetSignal(Network::Signal::Silent);
  // Not awaited here: the purchase goes on only when its questions are answered, which the lines
  // below do.
  auto purchase = BuyRow(3001);
  game.AnswerDevice("buy");
  answer("AskNetworkRetry", "yes");
  game.Wait(1);
  answer("AskNetworkRetry", "no");
  EXPECT_FALSE(game.Await(purchase).Success);
  answer("PurchaseDelayed", "ok");
  game.Wait(1);
  EXPECT_FALSE(App::Popup()->IsPopup());

  // Wants another row, but the paid one comes first. As the server is still silent, the store must
  // not open.
  purchase = BuyRow(3002);
  answer("PurchasePendingProcess", "ok");
  answer("AskNetworkRetry", "no");
  EXPECT_FALSE(game.Await(purchase).Success);
  answer("PurchaseDelayed", "ok");
  game.Wait(1);
  EXPECT_FALSE(Scenes::FindFirst<DeviceSheet>()) << "the store asks for more money";

  Network::SetSignal(Network::Signal::Good);
  // Now the earlier purchase is delivered first and the store asks for row 3002, which is
  // cancelled. The one purchase in the list is thus the paid one.
  purchase = BuyRow(3002);
  answer("PurchasePendingProcess", "ok");
  game.AnswerDevice("cancel");
  game.Await(purchase);
  EXPECT_GT(game.User().PayGem(), gems);
  EXPECT_EQ(game.User().IAP().size(), 1u);
}

TEST(ShopWindow, WhatWasLeftPendingIsMarkedAsBoughtOnceItArrives) {
  ShopGame game(Starts::FirstWorldBattle);
  game.OpenShop();
  for (const char* productId : {"hollow_gems_1", "hollow_monthly_pack"}) LeavePending(game, productId);
  game.Reveal("gemCard[0]");
  EXPECT_TRUE(game.Shows("gemCard[0]/first"));

  game.Tap("packTab");
  game.Tap("regular/Weekly Pack");
  // A new purchase is what makes the pending ones arrive. It is then cancelled, so the sold-out
  // mark must come from the monthly pack that was paid before.
  game.Tap("buy");
  game.Tap("ok");
  game.AnswerDevice("cancel");
  for (int32_t word = 0; word < 2; ++word) game.Tap("ok");
  EXPECT_TRUE(game.Shows("regular/soldOut"));
  game.Tap("mainTab");
  EXPECT_FALSE(game.Shows("gemCard[0]/first")) << "the next purchase brings the usual gems";
}

TEST(ShopWindow, APurchaseLeavesNothingBehindWhereAnotherReasonLeadsToTheTitleThanItsRefusedSave) {
  ShopGame game(Starts::FirstWorldBattle);
  game.OpenShop();
  game.Tap("packTab");
  game.Tap("regular/Weekly Pack");
  game.Tap("buy");
  // Changed after the purchase has begun, so that the refusal meets the save that follows the
  // payment.
  App::Device()->SetSessionToken("outdated");  // as after a login elsewhere
  game.AnswerDevice("buy");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::MoveTitleBySaveError)); });
  // Goes to the title without an answer to the message, which must still release the connecting
  // counter and the blocked back key.
  IScenes::Current().ToTitle();
  game.Wait(5);
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
  EXPECT_FALSE(BackKeyBlocker::IsBlocking());
}

TEST(ShopWindow, NothingIsSoldAtTheTitleToWhichAnEarlierPurchaseHasLed) {
  ShopGame game(Starts::FirstWorldBattle);
  game.OpenShop();
  LeavePending(game, "hollow_weekly_pack");

  App::Device()->SetSessionToken("outdated");  // as after a login elsewhere
  PayUseCase::PurchaseAsync("hollow_monthly_pack").Forget();
  // Agrees to finish the pending pack first. Its save is refused, and the purchase behind it must
  // end there instead of opening the store at the title.
  game.Tap("ok");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::MoveTitleBySaveError)); });
  IScenes::Current().ToTitle();
  game.Wait(5);
  EXPECT_FALSE(Scenes::FindFirst<DeviceSheet>()) << "the store asks for money";
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}

TEST(ShopWindow, TheLyreLeadsToTheMinstrelAndBackToThePacks) {
  ShopGame game;
  game.OpenShop();
  game.Tap("packTab");
  game.Tap("toMinstrel");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::MistrelShopTip)));
  game.Back();
  EXPECT_TRUE(game.Shows("packPage/regular"));
}

TEST(ShopWindow, TheDoorToTheHeroesShowsTheOneInPlayAsItHasGrown) {
  ShopGame game;
  game.OpenShop();
  PlaySession::CurrentHero()->GrowLevelUp();
  EXPECT_EQ(game.TextOf("heroes/hero/grown"), "+1");
}

TEST(ShopWindow, WhatAHeroCostsIsSoldWhereTheirWindowLeads) {
  constexpr int32_t token = 50, garrick = 41;
  ShopGame game(Starts::FirstWorldBattle);
  // For this hero's row, PayId names the item that pays. The player holds none of it, only the
  // token that buys it in the shop to which the hero's window leads.
  const int32_t price = New<DataShop>(HeroMaster::Get(garrick)->ShopId)->PayId();
  game.SetHeld(token, 1000);
  game.SetHeld(price, 0);
  for (const char* name : {"player", "list/hero[3]", "buy", "yes"}) game.Tap(name);
  for (auto& offer : Scenes::FindAll<SpecialShopPopupItem>()) {
    auto goods = New<DataRewardGroup>(offer->Data()->TargetId())->Rewards();
    if (!goods.Find([=](auto& reward) { return reward->ItemId() == price; })) continue;
    game.Reveal(offer->GetNode());
    offer->GetNode().GetBelow<Button>()->Click();
    break;
  }
  game.Tap("pay");
  game.TakeGoods();
  game.Back();
  for (const char* name : {"buy", "pay"}) game.Tap(name);
  EXPECT_TRUE(New<UserCharacterUseCase>()->IsExistCharacter(garrick));
}

TEST(ShopWindow, TheMileageShopShowsWhatIsLeftAfterAPurchase) {
  ShopGame game;
  game.User().AddMileage(100'000);
  game.Open<MileageShopPopup>(List<Ref<DataShop>>{New<DataShop>(7003)});
  game.DoubleTap("row");
  game.Tap("pay");
  game.TakeGoods();
  const int64_t left = 100'000 - New<DataShop>(7003)->Price();
  EXPECT_EQ(game.User().Mileage(), left);
  EXPECT_EQ(game.TextOf("held/value"), Format("{0:N0}", left));
  game.Restart();
  EXPECT_EQ(game.User().Mileage(), left);
}

TEST(ShopWindow, ThePurseShowsTheEnergyThatATradeHasLeft) {
  ShopGame game;
  game.Open<SpecialShopPopup>("", "", "", List<Ref<DataShop>>{New<DataShop>(7304)}, 0);
  game.Tap("row");
  EXPECT_TRUE(game.Shows("100"));
  game.Tap("pay");
  game.TakeGoods();
  game.Wait(1);
  // The trade costs 30 energy, and the purse must show 70 without being reopened.
  EXPECT_TRUE(game.Shows("70"));
}

TEST(ShopWindow, WhoClosesTheMileageShopWhileItSavesStillSeesWhatTheyBought) {
  ShopGame game;
  game.User().AddMileage(100'000);
  game.Open<MileageShopPopup>(List<Ref<DataShop>>{New<DataShop>(7003)});
  game.DoubleTap("row");
  // The question is open by now, so the silence hits the save. The mileage is taken at once, while
  // the goods wait until the line is good again, after the window has gone.
  Network::SetSignal(Network::Signal::Silent);
  game.TapAndGo("pay");
  game.Wait(0.5);
  EXPECT_LT(game.User().Mileage(), 100'000);
  game.TapAndGo("close");
  game.Wait(1);
  EXPECT_FALSE(game.Shows("row"));
  Network::SetSignal(Network::Signal::Good);
  game.TakeGoods();
}

TEST(ShopWindow, TheTestPlayerTakesWhatIsFreeAndOpensChestsWithoutMoney) {
  ShopGame game(Starts::FirstWorldBattle);
  game.Give(1001, 10);
  const int64_t opened = game.User().GachaEquipCount();
  bool hasBuffed = false;
  TestPlayer(game).Play(600, [&] {
    // Asked all along, because a buff may have ended when the play is over. Between battles there
    // may be no manager.
    auto& battle = BattleManager::Instance();
    hasBuffed |= battle && battle->BuffManager()->Models()[2]->IsActive(App::Ntp()->UnixTime());
  });
  EXPECT_TRUE(game.User().TimeSaleItems().Contains(2001)) << "the free offer";
  EXPECT_TRUE(game.User().TimeSaleItems().Contains(2002)) << "that for an advert";
  EXPECT_GE(game.User().GachaEquipCount(), opened + 10);
  EXPECT_TRUE(hasBuffed);
  EXPECT_TRUE(game.User().IAP().empty());
}

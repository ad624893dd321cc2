/*
 * Plays the windows that ask for a purchase, the refill of a recovery pool and the list of
 * choices. Each test first sets what the player owns, then opens the window, reads its marks for
 * prices that are short, and leaves it by a button or the back key. The window's Answer tells the
 * caller what was decided, so it is awaited only after the tap that closes the window. Exact
 * amounts and amounts one too small mark the borders.
 */
#include "TestGame.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Palette.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/Const.h"
#include "master/define/ItemEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/shop/RecoveryMaster.h"
#include "ui/kit/dialogs/BuyConfirmPayPopup.h"
#include "ui/kit/dialogs/BuyConfirmPaySlidePopup.h"
#include "ui/kit/dialogs/BuyConfirmPopup.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/kit/recovery/RecoveryTimerView.h"
#include "ui/main/PanelManager.h"

namespace {
Ref<DataRewardItem> GemsOnOffer() { return New<DataRewardItem>(E_ItemType::Gem, 300); }
// A price that the player can't pay is drawn with a colour tag in front; one that can be paid is
// the bare number.
bool ShowsAsShort(const std::string& price) { return price.starts_with("<color"); }
}  // namespace

TEST(PurchaseWindows, OnlyTheBuyButtonAnswersYesAndEveryWayOutHidesTheBar) {
  TestGame game;
  // The empty name stands for the back key. All three ways must give an answer, and only "buy"
  // gives true.
  for (auto [way, buys] : {std::pair<std::string, bool>{"buy", true}, {"close", false}, {"", false}}) {
    auto window = game.Open<BuyConfirmPayPopup>("", GemsOnOffer(), New<DataPay>(101));
    EXPECT_TRUE(game.Shows("holdings/coin"));
    // What is for sale is gems, but the bar lists what the price is paid in, so no gems may appear
    // there.
    EXPECT_FALSE(game.Shows("holdings/gem"));
    way.empty() ? game.Back() : game.DoubleTap(way);
    EXPECT_EQ(game.Await(window.Answer), buys) << way;
    game.Wait(0.3);
    EXPECT_FALSE(game.Shows("holdings"));
  }
}

TEST(PurchaseWindows, APriceMarksWhatIsShortAndIsLeftAsItWas) {
  TestGame game;
  PlaySession::CurrentUser()->UpdateCoin(100000);
  // One less than the 10 that are asked, while the coins match exactly. Only the first price may
  // be marked, which shows that an equal amount is enough.
  New<UserItemUseCase>()->Add(8, 9);
  auto price = New<DataPay>(101);  // 10 runes and 100000 coins
  game.Open<BuyConfirmPayPopup>("", GemsOnOffer(), price);

  EXPECT_TRUE(game.Shows(GemsOnOffer()->Desc())) << "what it is for";
  EXPECT_TRUE(ShowsAsShort(game.TextOf("price1")));
  EXPECT_EQ(game.TextOf("price2"), "100000");
  EXPECT_FALSE(game.Shows("price3"));
  EXPECT_EQ(game.TextOf("holdings/item1"), "9");
  // The bar shows the player's own numbers for the items that it is given. It must not write them
  // into those items, or the price would drop from 10 to 9.
  game.Await(CurrencyView::Instance()->ShowAsync(price->PayItems()));
  EXPECT_EQ(price->PayItems()[0]->Count(), 10);
}

TEST(PurchaseWindows, AButtonMarksAPriceThatIsShort) {
  TestGame game;
  PlaySession::CurrentUser()->AddGem(500, false);  // free ones
  // The 500 free gems cover a price of 300 in ordinary gems, but not one in paid gems, so the same
  // amount is marked only in the second round.
  for (auto [gems, isShort] : {std::pair{Const::ITEM_ID_GEM, false}, {Const::ITEM_ID_PAY_GEM, true}}) {
    auto window = game.Open<BuyConfirmPopup>("", "", New<DataTreasure>(1), gems, 300, true);
    EXPECT_EQ(game.Find("pay")->GetAllBelow<Text>()[0]->GetColor() != Palette::White, isShort) << gems;
    game.Tap("close");
    game.Await(window.Answer);
  }
}

TEST(PurchaseWindows, TheSliderEndsAtWhatCanBePaid) {
  struct Case {
    int32_t Level, Affordable, Most;
  };
  TestGame game;
  const int32_t top = AscendUpgradeMaster::Get(1)->MaxLevel;
  // The slider ends at the smaller of the levels that are left and those that can be paid. Ten
  // levels below the top with points for 3, it ends at 3. With points for none, one level is
  // offered all the same, grey and marked as short. One below the top, only one is left. Where the
  // most is 1, there is no slider.
  for (auto [level, affordable, most] :
       {Case{top - 10, 10, 10}, {top - 10, 3, 3}, {top - 10, 1, 1}, {top - 10, 0, 1}, {top - 1, 1, 1}}) {
    auto upgrade = New<DataAscendUpgrade>(AscendUpgradeMaster::Get(1), level);
    // The price of going up by count levels from the present one; both ends are included, hence
    // the - 1.
    auto sum = [&](int32_t count) { return upgrade->PayGroup()->GetPayItems(level, level + count - 1)[0]->Count(); };
    // The player gets the exact price of the affordable levels, so a sum that is off by one point
    // would move the slider's end.
    PlaySession::CurrentUser()->Saved().AscendPoint = affordable > 0 ? int32_t(sum(affordable)) : 0;
    auto window = game.Open<BuyConfirmPaySlidePopup>(upgrade, upgrade);
    EXPECT_EQ(game.Shows("levels"), most > 1);
    if (most > 1) {
      EXPECT_EQ(game.TextOf("levels"), "+1");
      game.Drag("slider", {450, 0});
    }
    EXPECT_TRUE(game.TextOf("price1").contains(std::to_string(sum(most))));
    EXPECT_EQ(ShowsAsShort(game.TextOf("price1")), most > affordable);
    EXPECT_EQ(game.Find("buy")->Get<Button>()->IsGrey(), most > affordable);
    EXPECT_EQ(game.TextOf("upgrade/name"), upgrade->Name(most));
    game.Tap("buy");
    EXPECT_EQ(game.Await(window.Answer), most);
  }
}

TEST(PurchaseWindows, APressOnAnEmptyPoolSellsARefillOnce) {
  TestGame game;
  auto user = PlaySession::CurrentUser();
  user->AddGem(500, false);
  const int32_t gems = user->Gem();
  auto pool = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Raid);
  // The offer of a refill belongs to an empty pool, so all points are used up before the view is
  // set up.
  pool->UsePoint(pool->MaxPoint());
  Prefab::Load("Prefab/Piece/RecoveryBlocks")
      ->CopyTo(PanelManager::Instance()->GetNode())
      ->Get<BaseRecoveryTimerView>()
      ->Initialize(pool);
  EXPECT_EQ(game.TextOf("refill"), "60");

  game.Tap("pool");
  game.Tap("close");
  EXPECT_EQ(user->Gem(), gems);
  // Both double taps must count once: one window opens, and 60 gems are paid for one point.
  game.DoubleTap("pool");
  game.DoubleTap("pay");
  game.Wait(1);
  EXPECT_EQ(user->Gem(), gems - 60);
  EXPECT_EQ(game.TextOf("points"), "1/3");
  EXPECT_FALSE(game.Shows("refill"));
}

TEST(PurchaseWindows, ARefillIsOfferedAtItsPresentPriceOnlyUntilAPointComesBack) {
  TestGame game;
  auto pool = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::Raid);
  pool->UsePoint(pool->MaxPoint());
  auto view = Prefab::Load("Prefab/Piece/RecoveryBlocks")->CopyTo(PanelManager::Instance()->GetNode());
  view->Get<BaseRecoveryTimerView>()->Initialize(pool);
  EXPECT_TRUE(game.Shows("refill"));
  // Skips exactly the time that the pool itself gives for its next point. The offer has to go
  // although nothing was bought.
  game.Skip(TimeSpan::FromSeconds(pool->GetRecoveryTargetTime()));
  game.Wait(2);
  EXPECT_EQ(game.TextOf("points"), "1/3");
  EXPECT_FALSE(game.Shows("refill"));

  auto energy = PlaySession::CurrentEnergy();
  // A refill paid with gems makes the next one dearer. The pool is emptied after it, so that the
  // view offers a refill at the raised price.
  energy->Recovery(0, E_PayType::Gem);
  energy->UsePoint(energy->GetPointByTimeElapsed());
  view->Get<BaseRecoveryTimerView>()->Initialize(energy);
  const RecoveryMaster& prices = *energy->Master();
  // Without a surcharge the check below would hold for the first price too and prove nothing.
  EXPECT_GT(prices.AddGemByCount, 0);
  EXPECT_EQ(game.TextOf("refill"), Format("{0}", prices.RecoveryGem + prices.AddGemByCount));
}

TEST(PurchaseWindows, AChoiceAnswersTheTappedRowElseTheOneThatWasChecked) {
  struct Case {
    int32_t Checked;
    std::string Tap;
    int32_t Answer;
  };
  TestGame game;
  // Closing gives back what was checked, unchanged: -1 for nothing, and even 7, which is outside
  // the three rows and shows no check mark. A tapped row answers with its own index, whatever was
  // checked before.
  for (auto& [checked, tap, answer] :
       {Case{-1, "close", -1}, {2, "close", 2}, {2, "a", 0}, {-1, "c", 2}, {7, "close", 7}}) {
    auto window = game.Open<SelectButtonPopup>("", List<std::string>{"a", "b", "c"}, checked);
    EXPECT_EQ(game.Shows("check"), checked == 2);
    game.Tap(tap);
    EXPECT_EQ(game.Await(window.Answer), answer);
  }
}

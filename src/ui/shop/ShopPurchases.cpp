/*
 * Carries a tap on a shop row or package through payment, bookkeeping and the display of the
 * goods. An item runs through ProcessItemAsync and then ShowItemGoodsAsync, whose answer may be a
 * larger draw that BuyItem starts as a purchase of its own. A package is first previewed in a
 * window and is then paid for under a maintenance hold. Both paths share _isBuying, which turns
 * away further taps, and both record and save only after a successful result.
 */
#include "ui/shop/ShopPurchases.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/MaintenanceHold.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/PanelManager.h"
#include "ui/shop/PackageListPopup.h"
#include "ui/shop/ShopCounter.h"
#include "ui/shop/ShopPanelItemChild.h"
#include "ui/shop/ShopPanelPackageCarousel.h"

namespace {
void RecordPurchase(const std::string& action, const Ref<DataShop>& row) {
  ShopCounter::NoteAction(action, *row);
  IBattleProgress::Current().SaveInPassing().Forget();
  App::Firebase()->Event()->BuyShopItem(row);
}

// Asks for the price of the row as ByTheHandful returns it, since that is also the form
// ProcessItemAsync buys.
bool TakesTickets(const Ref<DataShop>& row) {
  return ShopProcessBase::PriceOf(*ShopProcessBase::ByTheHandful(row)).IsTicket;
}
}  // namespace

Task<> ShopPurchases::BuyItem(Handle<ShopPanelItemChild> view, Ref<DataShop> data, bool isFast) {
  if (_isBuying || ShopPanelItemChildTimeSale::IsSoldOut(*data)) co_return;
  // Read before paying, because the payment can change the answer. Only if this draw took tickets
  // and the next would not does the next run with isFast off.
  const bool tookTickets = TakesTickets(data);
  const auto result = co_await ProcessItemAsync(view, data, isFast);
  if (!result.Success) co_return;
  const auto next = co_await ShowItemGoodsAsync(data, result.RewardItems, isFast);
  // Who taps on and on hardly sees that the tickets have run out.
  if (next) BuyItem(view, next, !tookTickets || TakesTickets(next)).Forget();
}

Task<ShopProcessBase::Result> ShopPurchases::ProcessItemAsync(Handle<ShopPanelItemChild> view, Ref<DataShop> data,
                                                              bool isFast) {
  // Covers the payment alone. It is down again by the time the goods are shown, so the follow-up
  // BuyItem gets past its own check.
  const FlagScope buying(_isBuying);
  const auto result = co_await ShopProcessBase::Create(ShopProcessBase::ByTheHandful(data))->ProcessAsync(isFast);
  if (!result.Success) co_return result;

  // The row's view may have gone during the wait; the purchase is recorded either way.
  if (view) view->BuyComplete();
  RecordPurchase("Shop BuyItem ", data);
  co_return result;
}

Task<Ref<DataShop>> ShopPurchases::ShowItemGoodsAsync(Ref<DataShop> data, List<Ref<DataRewardItem>> goods,
                                                      bool isFast) {
  if (data->IsGacha() && goods.size() >= 2) {
    // Looks for a draw of the same type and target with a higher CustomValue: after a draw of 10,
    // a row of 30 qualifies and another of 10 does not.
    const auto more = _rows.Find([&](auto& row) {
      return row->ShopItemType() == data->ShopItemType() && row->TargetId() == data->TargetId() &&
             row->CustomValue() > data->CustomValue();
    });
    co_return co_await PanelManager::Instance()->ShowRewardMultiForGacha(data, more, goods, "", !isFast);
  }
  if (data->IsGacha() && data->ShopItemType() != E_ShopItemType::PaySkillPack) {
    co_await PanelManager::Instance()->ShowReward(goods, "", !isFast);
  } else {
    co_await ShopCounter::ShowGoodsAsync({}, data, goods, !isFast);
  }
  // Null ends the chain, as BuyItem goes on only with a row.
  co_return nullptr;
}

Task<> ShopPurchases::OnClickPackage(Ref<ShopPackageCarouselData> shop) {
  if (_isBuying) co_return;
  // Held from before the preview until the goods have been shown, so no second window opens over
  // the first.
  const FlagScope buying(_isBuying);
  const Ref<DataShop> data = shop->Data;
  if (shop->IsSoldOut()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::PackageLimitCountOver).Forget();

  const auto rewards = New<DataRewardGroup>(data->TargetId())->RewardsForDisplay();
  if (!co_await OpenWindow<PackageListPopup>(data->Name(), data->Desc(), rewards, data->LocalizePrice())) co_return;
  // Checked only once the player has agreed, so a package whose earlier step is still missing can
  // be looked at all the same.
  if (shop->NeedsEarlierStep())
    co_return PopupExtension::ShowOk(App::Popup(), E_Localize::ErrorShopNeedToStep).Forget();
  co_await App::Firebase()->Reported(BuyPackageAsync(data));
}

Task<> ShopPurchases::BuyPackageAsync(Ref<DataShop> data) {
  const MaintenanceHold hold;
  const auto result = co_await ShopProcessBase::Create(data)->ProcessAsync(false);
  if (!result.Success) co_return;

  RecordPurchase("Shop Package Buy ", data);
  co_await ShopCounter::ShowGoodsAsync({}, data, result.RewardItems, true);
}

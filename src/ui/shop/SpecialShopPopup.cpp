/*
 * Runs the smaller shops, which list rows priced in a currency or item and sell them one at a
 * time. InitializeShop binds the rows to reusable views, and a tap goes through TapAsync and
 * BuyItem to PurchaseAsync, which pays, logs, saves and then shows the goods. The two popups
 * differ in their heading and in the hooks RecordSpending and TellAnalytics, which PurchaseAsync
 * calls before and after the save. Limits are worked out from the current user's shop log and
 * redrawn after a purchase and on a new day.
 */
#include "ui/shop/SpecialShopPopup.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/MaintenanceHold.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Color.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/Const.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"
#include "ui/shop/ShopCounter.h"
#include "ui/shop/ShopProcess.h"

namespace {
constexpr float fiveRows = 1014;
}  // namespace

Observable<>& SpecialShopPopupItem::OnClick() { return _button->OnClick(); }

void SpecialShopPopupItem::Initialize(Ref<DataShop> dataShop) {
  _data = std::move(dataShop);
  const auto group = New<DataRewardGroup>(_data->TargetId());
  _rewards->InitializeAsync(group->RewardsForDisplay()).Forget();
  const Ref<DataRewardItem> first = group->Rewards().empty() ? nullptr : group->Rewards()[0];
  // A row without a name of its own borrows that of its first reward; with an empty group the text
  // stays empty.
  _name->SetText(_data->Name().empty() && first ? first->Name() : _data->Name());
  _price->SetText(Format("{0:N0}", _data->Price()));
  UIExtension::LoadIcon(_priceIcon, New<DataItem>(_data->PriceItemId(), 0));
  // The row's Icon text is read as a colour here. If it doesn't parse, the frame keeps the colour
  // it has, which on a reused view may come from an earlier row.
  if (auto color = Color::Parse(_data->Icon())) _frame->SetColor(*color);
  _newmark->SetActive(_data->IsNew());
  UpdateLimitCount();
}

int32_t SpecialShopPopupItem::BoughtCount() const {
  return _data->BuyCountForLimited(PlaySession::CurrentUser()->ShopLog());
}

// A limit of 0 means no limit. With a limit of 3 the row is sold out from the third purchase on.
bool SpecialShopPopupItem::IsSoldOut() const { return _data->LimitCount() > 0 && BoughtCount() >= _data->LimitCount(); }

void SpecialShopPopupItem::UpdateLimitCount() {
  const int32_t limit = _data->LimitCount();
  // Shortage and the sold-out mark come before the early return, as rows without a limit need them
  // refreshed too.
  ShopCounter::MarkShortage(*_price, *_data);
  _completeRoot->SetActive(IsSoldOut());
  _limitCount->GetNode().SetActive(limit >= 1);
  if (limit < 1) return;
  // The text key is put together from the limit type's name, so each type used with a limit needs
  // an entry that begins with AvailableBuyCount.
  const std::string format = Localize::Get("AvailableBuyCount" + ToText(_data->LimitType()));
  _limitCount->SetText(Localize::WithArgs(format, _data->LeftOfLimit(BoughtCount()), limit));
}

Task<> CurrencyShopPopup::InitializeShop(List<Ref<DataShop>> items) {
  items = items.Where([](auto& row) { return row->IsShow(); });
  // Views are reused between calls. Without dropping the old subscriptions, one tap would call
  // TapAsync twice after a second call.
  _taps.Dispose();
  const auto views = _caches.Resize(_shop_item_template, items.size());
  for (size_t i = 0; i < views.size(); ++i) {
    views[i]->Initialize(items[i]);
    _taps.Add(views[i]->OnClick().Subscribe(this, [this, view = views[i]] { return TapAsync(view); }));
  }
  // Limits can begin anew with the day, so an open window redraws them. The subscription sits with
  // the taps and is dropped along with them.
  _taps.Add(PlaySession::CurrentUser()->OnNewDay().Subscribe(this, [this] { UpdateLimits(); }));
  _empty->SetActive(items.empty());
  UIExtension::FitHeight(*_scroll, fiveRows);
  co_return;
}

Task<> CurrencyShopPopup::ServeAsync() { return ShowUntilClosed(this, _btn_close); }

Task<> CurrencyShopPopup::TapAsync(Handle<SpecialShopPopupItem> item) {
  if (_isBuyProcess) co_return;
  // Held until the goods have been shown, so taps on any row are ignored throughout the purchase.
  const FlagScope buying(_isBuyProcess);
  UpdateCurrencyView(*item->Data());
  // The notice isn't awaited, so the flag falls at once and other rows can be tapped while it is
  // still open.
  if (item->IsSoldOut()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::PackageLimitCountOver).Forget();

  co_await BuyItem(item->Data());
}

void CurrencyShopPopup::UpdateCurrencyView(const DataShop& row) {
  CurrencyView::ShowAbove(*this, New<DataItem>(row.PriceItemId(), 0));
}

void CurrencyShopPopup::UpdateLimits() {
  for (auto& view : _caches.Shown()) view->UpdateLimitCount();
}

Task<> CurrencyShopPopup::BuyItem(Ref<DataShop> data) {
  return App::Firebase()->Reported(PurchaseAsync(std::move(data)));
}

Task<> CurrencyShopPopup::PurchaseAsync(Ref<DataShop> data) {
  // Lives as long as this coroutine, and so spans payment, save and the display of the goods.
  const MaintenanceHold hold;
  const auto result = co_await ShopProcessBase::Create(data)->ProcessAsync(false);
  if (!result.Success) co_return;

  RecordSpending(*data);
  // The window may have been destroyed during the payment, so its rows are touched only while it
  // exists. The save and the goods don't depend on that.
  if (!IsDestroyed()) UpdateLimits();  // other prices may be out of reach now
  // Awaited, so the goods are shown only after the save call has ended.
  co_await IBattleProgress::Current().SaveToCloud();
  TellAnalytics(data);
  co_await ShopCounter::ShowGoodsAsync(PanelManager::AboveWindows(), data, result.RewardItems, true);
}

Task<> SpecialShopPopup::ShowAsync(std::string title, std::string desc, std::string tip, List<Ref<DataShop>> items,
                                   int32_t mainItemId) {
  if (mainItemId > 0) CurrencyView::ShowAbove(*this, New<DataItem>(mainItemId, 0));
  _title->SetText(title);
  // The list is filled before ServeAsync, which then waits until the window is closed.
  co_await InitializeShop(items);
  _btn_info->GetNode().SetActive(!desc.empty());
  ButtonClickEventHelper::OnClickEvent(_btn_info).Subscribe(
      this, [desc] { return PopupExtension::ShowOkText(App::Popup(), desc, 42); });
  _tip->SetText(tip);
  co_await ServeAsync();
}

void SpecialShopPopup::RecordSpending(const DataShop& row) {
  // Read after the payment, so the log gets the price together with what is held at that point. A
  // missing record is logged as -1, which keeps it apart from a count of 0.
  const auto held = New<PayUseCase>(PlaySession::CurrentUser())->GetHasItem(row.PayType(), row.PriceItemId());
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseSpecialShop, ConstExtension::ConvertItemType(row.PayType()),
                                 row.Price(), held ? held->Count() : -1);
  ShopCounter::NoteAction("SpecialShop Buy ", row);
}

void SpecialShopPopup::TellAnalytics(const Ref<DataShop>& row) { App::Firebase()->Event()->BuySpecialShopItem(row); }

Task<> MileageShopPopup::ShowAsync(List<Ref<DataShop>> items) {
  CurrencyView::ShowAbove(*this, New<DataItem>(Const::ITEM_ID_MILEAGE, 0));
  // Shown once by hand for the present amount; the subscription then follows the changes.
  ShowMileage();
  PlaySession::CurrentUser()->OnMileage().Subscribe(this, [this](int32_t) { ShowMileage(); });
  co_await InitializeShop(items);
  ButtonClickEventHelper::OnClickEvent(_btn_info).Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::MileagePopupInfo); });
  co_await ServeAsync();
}

void MileageShopPopup::ShowMileage() { _txtMileage->SetText(Format("{0:N0}", PlaySession::CurrentUser()->Mileage())); }

// Mileage is read straight from the user after the payment, so unlike the special shop there is no
// missing record to allow for.
void MileageShopPopup::RecordSpending(const DataShop& row) {
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseMileageShop, E_ItemType::Mileage, row.Price(),
                                 PlaySession::CurrentUser()->Mileage());
  ShopCounter::NoteAction("MileageShop Buy ", row);
}

void MileageShopPopup::TellAnalytics(const Ref<DataShop>& row) { App::Firebase()->Event()->BuyMileageShopItem(row); }

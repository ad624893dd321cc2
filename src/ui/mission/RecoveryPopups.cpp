/*
 * Two popups that refill points. In the first, a press on a row runs one refill: check the limit,
 * take the payment, add the points, log the use. PressAsync lets one refill through at a time,
 * then saves to the cloud and fires _subjectSaved, which closes the popup. The rows are built from
 * the shared _model and built again when a new day begins. The second popup closes on a choice of
 * payment and hands the charge itself to the recovery use case.
 */
#include "ui/mission/RecoveryPopups.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Format.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/shop/RecoveryMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/kit/price/MarkPrice.h"
#include "ui/main/side/SceneHeaderView.h"

namespace {

/// Says so where none is left today.
bool HasRefillLeft(int32_t useCount, int32_t limit) {
  // A limit below 1 means no limit. With a limit of 3, counts 0 to 2 pass and 3 is refused. The
  // message isn't waited for, so the caller gets its false at once and the popup stays usable.
  if (limit < 1 || useCount < limit) return true;
  PopupExtension::ShowOk(App::Popup(), E_Localize::RecoveryErrorLimitOver).Forget();
  return false;
}

Ref<PayUseCase> RefillPurse() { return New<PayUseCase>(PlaySession::CurrentUser(), false); }

Ref<UserItemModel> RefillTicket(const RecoveryMaster& row) {
  return New<UserItemUseCase>()->GetModel(row.RecoveryItem);
}

}  // namespace

// Fills one row for the state at the time of the call and keeps nothing, so a change of count or
// purse shows after the next call. With a limit of 5 and 2 uses the row says 3 remain; without a
// limit that text is hidden, since the difference would mean nothing.
void RecoverySelectPopupItem::Initialize(const Ref<DataItem>& icon, int32_t points, std::string name, std::string price,
                                         const Ref<DataItem>& payIcon, int32_t useCount, int32_t limitCount,
                                         bool canPay) {
  UIExtension::Set(_text, std::move(name));
  UIExtension::Set(_recoveryCount, Format("x{0}", points));
  UIExtension::Set(_price, std::move(price));
  UIExtension::LoadIcon(_recoveryIcon, icon);
  UIExtension::LoadIcon(_payIcon, payIcon);
  UIExtension::SetActive(_remainCount, limitCount > 0);
  UIExtension::Set(_remainCount, E_Localize::RecoveryRemainCountFormat, limitCount - useCount);
  MarkPrice(*_price, canPay);
  const bool isUsedUp = limitCount > 0 && useCount >= limitCount;
  _button->SetGrey(isUsedUp || !canPay);
}

// Ends with whether a refill was made, however the popup was closed: the result of WaitInputAsync
// is ignored and _isRefilled is returned instead. The model is kept, as the rows and the refills
// read it later.
Task<bool> RecoverySelectPopup::ShowAsync(Ref<UserRecoveryModel> model) {
  _model = model;
  SetTitle(Localize::Get(E_Localize::RecoverySelectPopupTitle));
  ShowRows();
  // The popup may be open when the day changes, and the use counts on the rows would then be out
  // of date.
  PlaySession::CurrentUser()->OnNewDay().Subscribe(this, [this] { ShowRows(); });
  const RecoveryMaster& row = *model->Master();
  if (row.RecoveryItem > 0) {
    CurrencyView::ShowAbove(*this, RefillTicket(row)->Data(), true, false);
  } else {
    CurrencyView::ShowAbove(*this);
  }
  co_await AddBottomCloseButtonAsync();
  // PressAsync sends this after its cloud save, so a successful refill closes the popup without
  // another press.
  AddCloseTask(_subjectSaved.First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  OptionSaveData::Instance()->Save();
  co_await HideAsync();
  co_return _isRefilled;
}

void RecoverySelectPopup::ShowRows() {
  // Drops the subscriptions of the previous pass. Without this they would pile up on the same
  // buttons with each new day.
  _taps.Dispose();
  const RecoveryMaster& row = *_model->Master();
  const auto point = New<DataItem>(row.IconItemId, 0);
  // The gem row is offered whatever the master says, while the other two need a value above 0
  // there. Its last argument greys it when the purse is short: at a price of 100, 99 gems are too
  // few and 100 are enough.
  _gem->Initialize(point, row.RecoveryGemPoint, Localize::Get(E_Localize::RecoveryEnergyGem),
                   std::to_string(_model->GemPrice()), New<DataItem>(Const::ITEM_ID_GEM, 0), _model->UseCountGem(),
                   row.RecoveryGemLimit, PlaySession::CurrentUser()->Gem() >= _model->GemPrice());
  Offer(*_gem, &RecoverySelectPopup::RefillWithGemsAsync);
  if (row.RecoveryAdsPoint > 0) {
    _ads->Initialize(point, row.RecoveryAdsPoint, Localize::Get(E_Localize::RecoveryEnergyAds),
                     Localize::Get(E_Localize::ShowAds), New<DataItem>(Const::ITEM_ID_ADS, 0), _model->UseCountAds(),
                     row.RecoveryAdsLimit);
    Offer(*_ads, &RecoverySelectPopup::RefillWithAdvertAsync);
  }
  if (row.RecoveryItem > 0) {
    // The limit of 0 hides the remaining count. Whether a ticket is there to spend is left to
    // PayItemAsync.
    _item->Initialize(point, row.RecoveryItemPoint, Localize::Get(E_Localize::RecoveryEnergyItem),
                      Localize::Get(E_Localize::RecoveryUseItem), RefillTicket(row)->Data(), _model->UseCountItem(), 0);
    Offer(*_item, &RecoverySelectPopup::RefillWithItemAsync);
  }
}

// Shows the row and ties its button to one refill method. The subscription goes into _taps, so
// ShowRows can replace it.
void RecoverySelectPopup::Offer(RecoverySelectPopupItem& row, Refill refill) {
  row.GetNode().SetActive(true);
  _taps.Add(row.OnClick().Subscribe(this, [this, refill] { return PressAsync(refill); }));
}

Task<> RecoverySelectPopup::PressAsync(Refill refill) {
  // The first flag drops a press made while another is being worked through, the second one made
  // after a refill has succeeded but before the popup is gone. After a refusal both are false
  // again, so the player can try another row.
  if (_isPaying || _isRefilled) co_return;
  const FlagScope paying(_isPaying);
  _isRefilled = co_await (this->*refill)();
  if (!_isRefilled) co_return;
  // The refill is saved before the popup is told to close, and _isPaying holds until the save has
  // ended.
  co_await IBattleProgress::Current().SaveToCloud();
  // A refill with gems closes without a message. The others look theirs up under a key made from
  // the master's Key.
  if (refill != &RecoverySelectPopup::RefillWithGemsAsync)
    PopupExtension::ShowOkText(App::Popup(), Localize::Get("RecoveryComplete" + _model->Master()->Key)).Forget();
  _subjectSaved.Send();
}

// Changes the model, passes it to the use case and reads the same getter before and after, so the
// log can show what the refill really did to the points.
std::pair<int32_t, int32_t> RecoverySelectPopup::AddPoints(int32_t points, E_PayType pay) {
  const int32_t before = _model->GetPointByTimeElapsed();
  _model->Recovery(points, pay);
  New<UserRecoveryUseCase>()->Update(_model);
  return {before, _model->GetPointByTimeElapsed()};
}

Task<bool> RecoverySelectPopup::RefillWithGemsAsync() {
  // Read once before paying, so that the amount charged and the amount logged agree even if the
  // refill changes the price.
  const int32_t price = _model->GemPrice();
  if (!HasRefillLeft(_model->UseCountGem(), _model->Master()->RecoveryGemLimit)) co_return false;
  // Points are added after the payment has gone through; a refusal leaves the model as it was.
  if (!co_await RefillPurse()->PayAsync(E_PayType::Gem, price)) co_return false;
  auto [before, after] = AddPoints(_model->Master()->RecoveryGemPoint, E_PayType::Gem);
  // Logged last, so the gem balance and the use count are those after the refill.
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseRecoveryEnergy, E_ItemType::Gem, price,
                                 PlaySession::CurrentUser()->Gem(),
                                 {_model->UseCountGem(), int32_t(E_PayType::Gem), before, after});
  co_return true;
}

// Same order as with gems, but the payment is one advert and the log carries no item or balance.
Task<bool> RecoverySelectPopup::RefillWithAdvertAsync() {
  if (!HasRefillLeft(_model->UseCountAds(), _model->Master()->RecoveryAdsLimit)) co_return false;
  if (!co_await RefillPurse()->PayAsync(E_PayType::Ads, 1)) co_return false;
  auto [before, after] = AddPoints(_model->Master()->RecoveryAdsPoint, E_PayType::Ads);
  New<UserLogUseCase>()->Log(E_LogEvent::UseRecoveryEnergy,
                             {_model->UseCountAds(), int32_t(E_PayType::Ads), before, after});
  co_return true;
}

// Has no daily limit to check, so the payment of one ticket is the sole condition. The log gets a
// fixed 1 where the other two put their use count.
Task<bool> RecoverySelectPopup::RefillWithItemAsync() {
  if (!co_await RefillPurse()->PayItemAsync(_model->Master()->RecoveryItem, 1)) co_return false;
  const auto ticket = RefillTicket(*_model->Master());
  auto [before, after] = AddPoints(_model->Master()->RecoveryItemPoint, E_PayType::Item);
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseRecoveryEnergy, 1, ticket,
                                 {1, int32_t(E_PayType::Item), before, after});
  co_return true;
}

Task<bool> RecoveryChargePopup::ShowAsync(Ref<SceneHeaderViewModel> header) {
  SetTitle("스태미너 구매");
  // The number given here is what WaitInputAsync returns when the gem button closes the popup.
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_payByGemButton).First(), int32_t(E_RecoveryBuyType::Gem));
  UIExtension::Set(_payByGemCountText, Format("x {0}", GlobalConfigMaster::GetInt("StaminaChargeByGem")));
  UIExtension::Set(_payByGemPriceText, Format("x {0}", GlobalConfigMaster::GetInt("GemCountForStaminaCharge")));
  co_await AddBottomCloseButtonAsync();
  co_await PopupBase::ShowAsync();
  const auto buyType = E_RecoveryBuyType(co_await WaitInputAsync());
  bool isCharged = false;
  // Other results, such as that of the close button, charge nothing and give false. The charge is
  // awaited before HideAsync, so the popup stays up until its outcome is known.
  if (buyType == E_RecoveryBuyType::Gem || buyType == E_RecoveryBuyType::AD) {
    auto recovery = New<UserRecoveryUseCase>();
    isCharged = co_await recovery->ChargeAsync(header, E_RecoveryType::FarmingDungeon, buyType);
  }
  co_await HideAsync();
  co_return isCharged;
}

/*
 * Runs a window that trades one currency for an item in whole blocks. ShowAsync stores the terms
 * and limits the slider to what the player can afford; each move of the slider redraws gain and
 * price through UpdateView. ExchangeAsync takes the payment first, then adds the item, saves, logs
 * and signals `_traded`, which closes the window. Ascension points live on the user and other
 * currencies in the item store, so Held, the payment and the log each split on PaysWithPoints.
 */
#include "ui/ascension/ExchangePopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

Task<> ExchangePopup::ShowAsync(int32_t exchangeItemId, int32_t payItemId, int32_t needCount, int32_t changeBlock) {
  _exchangeItemId = exchangeItemId;
  _payItemId = payItemId;
  _needCount = needCount;
  _changeBlock = changeBlock;
  if (PaysWithPoints()) {
    CurrencyView::ShowAbove(*this);
  } else {
    CurrencyView::ShowAbove(*this, New<DataItem>(payItemId, Held()));
  }

  // With needCount 10 and changeBlock 5 a block costs 50, so 270 held allows 270 / 50 = 5 blocks.
  // Widening first keeps the product from overflowing 32 bits.
  const int64_t blockPrice = int64_t{needCount} * changeBlock;
  // A price of zero or less gives no blocks, which also avoids a division by zero.
  const int64_t mostBlocks = blockPrice > 0 ? Held() / blockPrice : 0;
  _slider->SetWholeNumbers(true);
  _slider->SetRange(0, float(mostBlocks));
  _slider->SetValue(0);
  _slider->OnChange().Subscribe(this, [this](float) { UpdateView(); });
  // Draws the first state by hand, as the slider was set before anything listened to it.
  UpdateView();
  UIExtension::Set(_desc, Localize::GetWithArgs(E_Localize::ExchangePopupDesc, DataItem(exchangeItemId, 0).Name(),
                                                changeBlock, DataItem(payItemId, 0).Name(), blockPrice));
  UIExtension::LoadIcon(_exchangeIcon, New<DataItem>(exchangeItemId, 0));
  UIExtension::LoadIcon(_payIcon, New<DataItem>(payItemId, 0));

  ButtonClickEventHelper::OnClickEvent(_exchange).Subscribe(this, [this] { return ExchangeAsync(); });
  // Either a finished trade or the close button ends the wait below.
  AddCloseTask(_traded.Wait(), -1);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

bool ExchangePopup::PaysWithPoints() const {
  return ConstExtension::ConvertyItemType(_payItemId) == E_ItemType::AscendPoint;
}

int64_t ExchangePopup::Held() const {
  if (PaysWithPoints()) return PlaySession::CurrentUser()->AscendPoint();
  return New<UserItemUseCase>()->GetModel(_payItemId)->Count();
}

// Slider steps are blocks, not items: step 3 with 5 to a block gives 15, and at 10 each UpdateView
// shows a price of 150.
int64_t ExchangePopup::Gain() const { return int64_t(_slider->Value()) * _changeBlock; }

void ExchangePopup::UpdateView() {
  UIExtension::Set(_txtExchangeCount, Format("{0:N0}", Gain()));
  UIExtension::Set(_txtPayCount, Format("{0:N0}", Gain() * _needCount));
  // At zero blocks there is nothing to buy, so the button is off.
  _exchange->SetInteractable(Gain() > 0);
}

Task<> ExchangePopup::ExchangeAsync() {
  // Both are fixed before the first wait, so moving the slider during the payment doesn't change
  // what is bought.
  const int64_t gain = Gain(), price = gain * _needCount;
  if (_isTrading || _needCount < 1 || gain < 1) co_return;
  // The slider's limit dates from the opening of the window; the balance is checked again here in
  // case it has dropped since.
  if (Held() < price) co_return Shortage::Tell(DataItem(_payItemId, price));
  auto pay = New<PayUseCase>(PlaySession::CurrentUser(), false);
  // An answer of false ends the trade before any item is added.
  if (!co_await (PaysWithPoints() ? pay->PayAsync(E_PayType::AscendPoint, price)
                                  : pay->PayItemAsync(_payItemId, price)))
    co_return;

  _isTrading = true;
  auto items = New<UserItemUseCase>();
  auto bought = items->GetModel(_exchangeItemId);
  bought->Add(gain);
  items->Update(bought);
  co_await IBattleProgress::Current().SaveToCloud();

  auto reward = New<DataRewardItem>(E_ItemType::Item, _exchangeItemId, gain);
  New<UserLogUseCase>()->GetItem(E_LogEvent::ExchangeItem, reward);
  LogPayment(price, gain);
  // Set before the reward is shown, so this window can close while the reward stands above it.
  _traded.Set();
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), reward, "");
}

// Call it after the payment: the balance it reads for the log is meant to be what is left.
void ExchangePopup::LogPayment(int64_t price, int64_t gain) const {
  auto log = New<UserLogUseCase>();
  if (PaysWithPoints()) {
    log->UseItem(E_LogEvent::UseExchangeAscendPoint, E_ItemType::AscendPoint, price,
                 PlaySession::CurrentUser()->AscendPoint(), {gain});
  } else {
    log->UseItem(E_LogEvent::UseExchange, price, New<UserItemUseCase>()->GetModel(_payItemId), {gain});
  }
}

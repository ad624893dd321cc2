/*
 * Each ShowAsync first fills the purchase view, then CommonAsync sets up the price, ties the two
 * buttons to the ways out and asks. UpdatePayAsync stands apart so that a subclass can renew the
 * price while the window is open.
 */
#include "ui/kit/dialogs/BuyConfirmPayPopup.h"

#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/price/CurrencyView.h"

Task<bool> BuyConfirmPayPopup::ShowAsync(std::string title, Ref<DataRewardItem> data, Ref<DataPay> pay) {
  return ShowAsync(std::move(title), List<Ref<DataRewardItem>>{data}, pay);
}

Task<bool> BuyConfirmPayPopup::ShowAsync(std::string, List<Ref<DataRewardItem>> datas, Ref<DataPay> pay) {
  co_await _purchase->ShowRewardsAsync(datas);
  co_return co_await CommonAsync(pay);
}

Task<bool> BuyConfirmPayPopup::ShowAsync(Ref<DataAscendUpgrade> data, Ref<DataPay> pay) {
  _purchase->ShowUpgrade(data);
  return CommonAsync(pay);
}

Task<bool> BuyConfirmPayPopup::ShowAsync(std::string, std::string desc, Ref<DataTreasure> data, Ref<DataPay> pay) {
  _purchase->ShowChest(data, std::move(desc));
  return CommonAsync(pay);
}

Task<bool> BuyConfirmPayPopup::CommonAsync(Ref<DataPay> pay) {
  co_await UpdatePayAsync(pay->PayItems(), pay);
  // Both ways out are set before AskAsync, whose wait they end. Buying gives `Buys` and so true;
  // closing gives -1 and so false.
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_buyButton).First(), Buys);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_return co_await AskAsync();
}

Task<> BuyConfirmPayPopup::UpdatePayAsync(List<Ref<DataItem>> payitems, Ref<DataPay> pay) {
  CurrencyView::ShowAbove(*this, pay);
  // Grey is only a look here: the button still closes the window with `Buys`.
  _buyButton->SetGrey(
      !New<PayUseCase>(PlaySession::CurrentUser())->CheckHasCount(payitems));  // a tap tells what is missing
  return _payView->InitializeAsync(PlaySession::CurrentUser(), payitems);
}

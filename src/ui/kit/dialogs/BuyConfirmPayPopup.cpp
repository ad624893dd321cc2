#include "ui/kit/dialogs/BuyConfirmPayPopup.h"

#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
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
  auto bar = CurrencyView::Instance();
  bar->ShowAsync(pay).Forget();
  co_await _payView->InitializeAsync(PlaySession::CurrentUser(), pay);

  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_buyButton).First(), 1);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  co_await PopupBase::ShowAsync();
  const bool buys = co_await WaitInputAsync() == 1;

  if (bar) bar->HideAsync().Forget();
  co_await HideAsync();
  co_return buys;
}

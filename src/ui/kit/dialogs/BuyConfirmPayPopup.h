#pragma once
#include <string>

#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/shop/DataPay.h"
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/dialogs/PurchaseView.h"
#include "ui/kit/price/PayNeedCountView.h"

/// Asks whether to buy something for a price of several items, and answers true for yes. It neither checks nor takes
/// the price. Titles don't show.
class BuyConfirmPayPopup : public PopupBase {
public:
  Task<bool> ShowAsync(std::string title, Ref<DataRewardItem> data, Ref<DataPay> pay);
  Task<bool> ShowAsync(std::string title, List<Ref<DataRewardItem>> datas, Ref<DataPay> pay);
  Task<bool> ShowAsync(Ref<DataAscendUpgrade> data, Ref<DataPay> pay);
  Task<bool> ShowAsync(std::string title, std::string desc, Ref<DataTreasure> data, Ref<DataPay> pay);

private:
  Task<bool> CommonAsync(Ref<DataPay> pay);

  Handle<PurchaseView> _purchase;
  Handle<PayNeedCountView> _payView;
  Handle<Button> _buyButton, _close;
  FIELDS(_purchase, _payView, _buyButton, _close)
};

#pragma once
#include <string>

#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/shop/DataPay.h"
#include "engine/ui/widgets/Button.h"
#include "ui/kit/dialogs/BuyConfirmBase.h"
#include "ui/kit/price/PayNeedCountView.h"

/// Asks whether to buy something for a price of several items, and answers true for yes. It neither checks nor takes
/// the price. Titles don't show.
class BuyConfirmPayPopup : public BuyConfirmBase {
public:
  Task<bool> ShowAsync(std::string title, Ref<DataRewardItem> data, Ref<DataPay> pay);
  Task<bool> ShowAsync(std::string title, List<Ref<DataRewardItem>> datas, Ref<DataPay> pay);
  Task<bool> ShowAsync(Ref<DataAscendUpgrade> data, Ref<DataPay> pay);
  Task<bool> ShowAsync(std::string title, std::string desc, Ref<DataTreasure> data, Ref<DataPay> pay);

protected:
  Task<bool> CommonAsync(Ref<DataPay> pay);
  /// `pay` only chooses the entries of the currency bar.
  Task<> UpdatePayAsync(List<Ref<DataItem>> payitems, Ref<DataPay> pay);

private:
  Handle<PayNeedCountView> _payView;
  Handle<Button> _buyButton, _close;
  FIELDS(_payView, _buyButton, _close)
};

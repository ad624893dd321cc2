#pragma once
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataItem.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/dialogs/PurchaseView.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataPay;
class DataPayGroup;

/// Asks how many levels of an ascension upgrade to buy; 0 for none. It may answer more than the player can pay or the
/// upgrade has left: the caller checks both.
class BuyConfirmPaySlidePopup : public PopupBase {
public:
  /// `data` is shown; levels and prices are those of `ascendUpgrade`.
  Task<int32_t> ShowAsync(Ref<DataAscendUpgrade> data, Ref<DataAscendUpgrade> ascendUpgrade);

private:
  void InitSlider(Ref<DataPayGroup> payGroup, int32_t start, int32_t max);
  /// `pay` only chooses the entries of the currency bar.
  Task<> UpdatePayAsync(List<Ref<DataItem>> payitems, Ref<DataPay> pay);
  Task<int32_t> CommonAsync();

  Handle<PurchaseView> _purchase;
  Handle<PayNeedCountView> _payView;
  Handle<Button> _buyButton, _close;
  Handle<Slider> _slider;  // 0 is one level
  Handle<Text> _sliderLevel;
  FIELDS(_purchase, _payView, _buyButton, _close, _slider, _sliderLevel)
};

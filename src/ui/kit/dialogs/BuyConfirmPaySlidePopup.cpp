/*
 * Finds how many levels the player can pay, lets the slider choose among them, and renews gain and
 * price as it moves. The slider counts the levels beyond the first, so its value is one below the
 * number bought.
 */
#include "ui/kit/dialogs/BuyConfirmPaySlidePopup.h"

#include <algorithm>
#include <ranges>

#include "base/screen/UIExtension.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/define/E_Localize.h"

namespace {
/// How many of the levels after `start` the player can pay together. Sums only rise, so that halving finds it.
int32_t AffordableLevels(const DataPayGroup& prices, int32_t start, int32_t max) {
  auto purse = New<PayUseCase>(PlaySession::CurrentUser(), false);
  // Each entry is the last level of a possible purchase. From 3 with a `max` of 8 these are 3 to
  // 7; if the purse lasts through 5 but not 6, the result is 3 levels. A `max` below `start` gives
  // an empty range and 0.
  auto lasts = std::views::iota(start, std::max(start, max));
  auto end = std::ranges::partition_point(
      lasts, [&](int32_t last) { return purse->CheckHasCount(prices.GetPayItems(start, last)); });
  return int32_t(end - lasts.begin());
}
}  // namespace

Task<int32_t> BuyConfirmPaySlidePopup::ShowAsync(Ref<DataAscendUpgrade> data, Ref<DataAscendUpgrade> ascendUpgrade) {
  _purchase->ShowUpgrade(data);
  InitSlider(ascendUpgrade->PayGroup(), ascendUpgrade->Level(), ascendUpgrade->MaxLevel());
  // Takes the slider's value as the window starts to hide, so that `_levels` is set before
  // CommonAsync returns.
  OnHideStart().SubscribeOnce(this, [this] { _levels = RoundEven(_slider->Value()) + 1; });
  co_return co_await CommonAsync(ascendUpgrade->PayInfo()) ? _levels : 0;
}

void BuyConfirmPaySlidePopup::InitSlider(Ref<DataPayGroup> payGroup, int32_t start, int32_t max) {
  const int32_t affordable = AffordableLevels(*payGroup, start, max);
  _choice->SetActive(affordable > 1);
  _slider->SetWholeNumbers(true);
  _slider->SetRange(0, float(std::max(affordable - 1, 0)));
  _slider->SetValue(0);
  UIExtension::Set(_sliderLevel, E_Localize::BuyConfirmSelectCountFormat, 1);

  // Subscribed after the reset to 0, which therefore doesn't reach this handler; CommonAsync shows
  // the first price.
  _slider->OnChange().Subscribe(this, [this, payGroup, start](float value) {
    const int32_t more = RoundEven(value);
    UIExtension::Set(_sliderLevel, E_Localize::BuyConfirmSelectCountFormat, more + 1);
    _purchase->ShowGain(more + 1);
    return UpdatePayAsync(payGroup->GetPayItems(start, start + more), payGroup->GetLevel(start + more));
  });
}

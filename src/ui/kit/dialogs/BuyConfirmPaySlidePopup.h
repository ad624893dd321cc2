#pragma once
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/dialogs/BuyConfirmPayPopup.h"

class DataPayGroup;

/// Asks how many levels of an ascension upgrade to buy; 0 for none. The slider ends at what can be paid, and leaves no
/// choice where that is one level at most: the caller still has to check the price.
class BuyConfirmPaySlidePopup : public BuyConfirmPayPopup {
public:
  /// `data` is shown; levels and prices are those of `ascendUpgrade`.
  Task<int32_t> ShowAsync(Ref<DataAscendUpgrade> data, Ref<DataAscendUpgrade> ascendUpgrade);

private:
  void InitSlider(Ref<DataPayGroup> payGroup, int32_t start, int32_t max);

  int32_t _levels = 0;
  Handle<Node> _choice;
  Handle<Slider> _slider;  // 0 is one level
  Handle<Text> _sliderLevel;
  FIELDS(_choice, _slider, _sliderLevel)
};

#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// Trades ascension points or an item for another item, in as many blocks as a slider says.
class ExchangePopup : public PopupBase {
public:
  /// A block is `changeBlock` of the exchange item, each for `needCount` of the pay item.
  Task<> ShowAsync(int32_t exchangeItemId, int32_t payItemId, int32_t needCount, int32_t changeBlock);

private:
  bool PaysWithPoints() const;
  int64_t Held() const;
  int64_t Gain() const;
  void UpdateView();
  Task<> ExchangeAsync();
  void LogPayment(int64_t price, int64_t gain) const;

  int32_t _exchangeItemId = 0, _payItemId = 0, _needCount = 0, _changeBlock = 0;
  bool _isTrading = false;
  Completion<> _traded;

  Handle<Image> _exchangeIcon, _payIcon;
  Handle<Slider> _slider;
  Handle<Button> _exchange, _close;
  Handle<Text> _desc, _txtExchangeCount, _txtPayCount;
  FIELDS(_exchangeIcon, _payIcon, _slider, _exchange, _close, _desc, _txtExchangeCount, _txtPayCount)
};

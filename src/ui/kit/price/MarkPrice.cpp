/*
 * Colours a price by whether it can be paid, and greys the button around it. A fixed answer first
 * stops the `PriceMark`, if there is one, or its next check could paint over that answer. A price
 * by item id makes or reuses the mark, which checks at once and then each second, but repaints
 * only when the answer changes.
 */
#include "ui/kit/price/MarkPrice.h"

#include "base/App.h"
#include "domain/data/reward/DataItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Palette.h"
#include "engine/core/Waits.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

namespace {
void ShowWhetherPayable(Text& price, bool canPay) {
  price.SetColor(canPay ? Palette::White : Palette::Find("Short").value());
  GreyButtonOf(price, canPay);
}
}  // namespace

void GreyButtonOf(const Component& price, bool canPay) {
  const auto button = price.GetNode().GetAbove<Button>();
  const auto face = button ? button->Get<Image>() : nullptr;
  if (face && face->Lip() > 0) button->SetGrey(!canPay);  // others are areas to touch, as the one around a window
}

void MarkPrice(Text& price, bool canPay) {
  if (auto mark = price.Get<PriceMark>()) mark->Stop();
  ShowWhetherPayable(price, canPay);
}

void MarkPrice(Text& price, int32_t itemId, int64_t count) {
  price.GetNode().Ensure<PriceMark>()->Follow(itemId, count);
}

void PriceMark::Follow(int32_t itemId, int64_t count) {
  // An empty value equals neither answer, so the check below paints in any case, even over a
  // colour set by hand.
  _canPay.reset();
  Check(itemId, count);
  _following = Interval(1, Clock::Real).Subscribe(this, [=, this](int64_t) {
    if (App::Session()) Check(itemId, count);
  });
}

void PriceMark::Check(int32_t itemId, int64_t count) {
  const bool canPay = New<PayUseCase>(PlaySession::CurrentUser())->CheckHasCount(New<DataItem>(itemId, count));
  if (std::exchange(_canPay, canPay) != canPay) ShowWhetherPayable(*Get<Text>(), canPay);
}

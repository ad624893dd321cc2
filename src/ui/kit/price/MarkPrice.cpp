#include "ui/kit/price/MarkPrice.h"

#include "domain/data/reward/DataItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Palette.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

void GreyButtonOf(const Component& price, bool canPay) {
  const auto button = price.GetNode().GetAbove<Button>();
  const auto face = button ? button->Get<Image>() : nullptr;
  if (face && face->Lip() > 0) button->SetGrey(!canPay);  // others are areas to touch, as the one around a window
}

void MarkPrice(Text& price, bool canPay) {
  price.SetColor(canPay ? Palette::White : Palette::Find("Short").value());
  GreyButtonOf(price, canPay);
}

void MarkPrice(Text& price, int32_t itemId, int64_t count) {
  MarkPrice(price, New<PayUseCase>(PlaySession::CurrentUser())->CheckHasCount(New<DataItem>(itemId, count)));
}

/*
 * Picks the colour by what the signed-in player holds at the time of the call; it follows no
 * changes.
 */
#include "ui/kit/price/PriceColor.h"

#include "domain/data/reward/DataItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"

Color PriceColor(int32_t itemId, int64_t count) {
  return PriceColor(New<PayUseCase>(PlaySession::CurrentUser())->CheckHasCount(New<DataItem>(itemId, count)));
}

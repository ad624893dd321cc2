/*
 * Shows, waits and hides; any result but `Buys` means no.
 */
#include "ui/kit/dialogs/BuyConfirmBase.h"

Task<bool> BuyConfirmBase::AskAsync() {
  co_await PopupBase::ShowAsync();
  const bool buys = co_await WaitInputAsync() == Buys;
  co_await HideAsync();
  co_return buys;
}

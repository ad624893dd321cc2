#include "ui/kit/dialogs/BuyConfirmBase.h"

#include "ui/kit/price/CurrencyView.h"

Task<bool> BuyConfirmBase::AskAsync() {
  OnHideStart().Subscribe(this, [] { CurrencyView::Instance()->HideAsync().Forget(); });
  co_await PopupBase::ShowAsync();
  const bool buys = co_await WaitInputAsync() == Buys;
  co_await HideAsync();
  co_return buys;
}

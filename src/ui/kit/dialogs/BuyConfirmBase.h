#pragma once
#include "framework/popup/PopupBase.h"
#include "ui/kit/dialogs/PurchaseView.h"

/// The windows that ask for a price. They differ in how they show it; each has the currency bar show its own.
class BuyConfirmBase : public PopupBase {
protected:
  static constexpr int32_t Buys = 1;  ///< The way out that means yes.

  /// Shows the filled window until it closes; whether the player buys.
  Task<bool> AskAsync();

  Handle<PurchaseView> _purchase;
  FIELDS(_purchase)
};

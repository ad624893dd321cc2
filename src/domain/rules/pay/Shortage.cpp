/*
 * Shows a dialog with the reason, name and description of an item that is short, without waiting
 * for it to be closed. The checks only compare, through `PayUseCase`, and take nothing.
 */
#include "domain/rules/pay/Shortage.h"

#include "base/App.h"
#include "domain/data/reward/DataItem.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Format.h"
#include "master/PopupExtension.h"
#include "master/define/Const.h"
#include "master/text/Localize.h"

void Shortage::Tell(const DataItem& item, E_Localize reason) {
  if (!App::Popup()) return;
  const std::string text = Format("{0}\n{1}: {2}", Localize::Get(reason), item.Name(), item.Desc());
  PopupExtension::ShowOkText(App::Popup(), text).Forget();
}

bool Shortage::Stops(const List<Ref<DataItem>>& price, E_Localize reason) {
  auto missing = New<PayUseCase>(PlaySession::CurrentUser())->GetNotEnoughItems(price);
  if (!missing.empty()) Tell(*missing.First(), reason);
  return !missing.empty();
}

bool Shortage::StopsGems(int64_t price) {
  // A price of 0 or less stops nobody, and no balance is looked up.
  return price > 0 && Stops({New<DataItem>(Const::ITEM_ID_GEM, price)}, E_Localize::SYSTEM_ERROR_NOT_ENOUGH_GEM);
}

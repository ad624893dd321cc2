/*
 * Fills a price's slots with its items and checks them again each second against what the player
 * holds. All ways in end in the `InitializeAsync` that takes a list; `Show` wraps a single item
 * for it. One `PayUseCase` serves the first look and the later checks, which change only texts and
 * the button, since the icons stay the same.
 */
#include "ui/kit/price/PayNeedCountView.h"

#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/MarkPrice.h"

Task<> PayNeedCountViewItem::InitializeAsync(Ref<DataItem> item, bool isHas) {
  GetNode().SetActive(true);
  Mark(item->Count(), isHas);
  UIExtension::LoadIcon(_icon, item);
  co_return;
}

void PayNeedCountViewItem::Mark(int64_t count, bool isHas) {
  UIExtension::Set(_text, Format(isHas ? "{0}" : Localize::Get(E_Localize::NotEnoughCountFormat), count));
}

Task<> PayNeedCountView::InitializeAsync(Ref<UserDataModel> user, Ref<DataPay> pay) {
  return InitializeAsync(user, pay->PayItems());
}

Task<> PayNeedCountView::InitializeAsync(Ref<UserDataModel> user, List<Ref<DataItem>> items) {
  GetNode().SetActive(true);
  // Slots of a longer price shown before would otherwise stay.
  for (auto& slot : _items) UIExtension::SetActive(slot, false);
  auto purse = New<PayUseCase>(user, false);
  for (size_t i = 0; i < items.size() && i < _items.size(); ++i) {
    co_await _items[i]->InitializeAsync(items[i], purse->CheckHasCount(items[i]));
  }
  // Asks about the whole list: with three items and two slots, a lack of the third still greys the
  // button.
  auto greyButton = [this, items, purse] { GreyButtonOf(*this, purse->GetNotEnoughItems(items).empty()); };
  greyButton();
  _following = Interval(1, Clock::Real).Subscribe(this, [this, items, purse, greyButton](int64_t) {
    for (size_t i = 0; i < items.size() && i < _items.size(); ++i)
      _items[i]->Mark(items[i]->Count(), purse->CheckHasCount(items[i]));
    greyButton();
  });
}

void PayNeedCountView::Show(int32_t itemId, int64_t count) {
  InitializeAsync(PlaySession::CurrentUser(), List<Ref<DataItem>>{New<DataItem>(itemId, count)}).Forget();
}

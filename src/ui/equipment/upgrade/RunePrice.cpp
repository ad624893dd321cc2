/*
 * Shows a rune price next to what the player holds, and takes it on Pay; Initialize must come
 * first, as it sets the item and the amount.
 */
#include "ui/equipment/upgrade/RunePrice.h"

#include "domain/data/reward/DataItem.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "ui/kit/UIExtensionIcons.h"

void RunePrice::Initialize(int32_t itemId, int32_t needRune) {
  _itemId = itemId;
  _needRune = needRune;
  UIExtension::LoadIcon(_runeImg, New<DataItem>(itemId, 0));
  UpdateView();
}

Ref<UserItemModel> RunePrice::Holding() const { return New<UserItemUseCase>()->GetModel(_itemId); }

bool RunePrice::CanPay() const { return Holding()->Count() >= _needRune; }

// CanPay is to be asked first, since nothing here compares the holding with the price.
void RunePrice::Pay() {
  const auto runes = Holding();
  runes->Remove(_needRune);
  // Remove changes the model only; UpdateView reads the count from the store again.
  New<UserItemUseCase>()->Update(runes);
  UpdateView();
}

void RunePrice::UpdateView() {
  _price->Show(_itemId, _needRune);
  UIExtension::Set(_currentRune, Holding()->Count());
}

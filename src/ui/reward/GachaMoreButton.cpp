/*
 * Sets the label and the price of another draw.
 */
#include "ui/reward/GachaMoreButton.h"

#include "domain/data/reward/DataItem.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/shop/ShopCounter.h"

Task<> GachaMoreButton::InitializeAsync(Ref<DataShop> data, std::string title) {
  _data = data;
  UIExtension::Set(_gachaText, title);
  // `ShowPrice` fills the price text and tells which item pays; the count of 0 serves just to get
  // its icon.
  UIExtension::LoadIcon(_payIcon, New<DataItem>(ShopCounter::ShowPrice(*_gachaGem, _ground, data).ItemId, 0));
  co_return;
}

/*
 * Dresses a button from its ButtonData: node name, caption, picture and, for a price, the item's
 * icon.
 */
#include "framework/popup/PopupButton.h"

#include "framework/GameServices.h"
#include "framework/popup/PopupButtonImageTable.h"

Task<> PopupButton::InitializeAsync(ButtonData data) {
  // Indexed by the enum's value, so a new ButtonType needs an entry here;
  // PopupParent::OfferCloseButton looks for "pay".
  constexpr const char* names[] = {"ok", "close", "yes", "no", "pay"};  // in the order of ButtonType
  GetNode().SetName(names[int(data.Type)]);
  _text->SetText(data.Text);
  _image->SetSprite(PopupButtonImageTable::Get()[data.Type]);
  // A Pay button without an item, such as {"Sell", ButtonType::Pay}, keeps its plain caption and
  // shows no price.
  const bool isPrice = data.Type == ButtonType::Pay && data.Param != 0;
  if (auto ground = GetNode().Find("priceGround")) ground->SetActive(isPrice);
  if (!_icon) co_return;
  _icon->GetNode().SetActive(false);
  if (!isPrice) co_return;
  GameServices::Current().ShowItemIcon(_icon, data.Param);
  GameServices::Current().MarkPrice(*_text, data.Param, data.Price);
}

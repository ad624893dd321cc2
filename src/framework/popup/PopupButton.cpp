#include "framework/popup/PopupButton.h"

#include "framework/GameServices.h"
#include "framework/popup/PopupButtonColorTable.h"

Task<> PopupButton::InitializeAsync(ButtonData data) {
  _text->SetText(data.Text);
  _image->SetColor(PopupButtonColorTable::Get()[data.Type]);
  if (!_icon) co_return;
  _icon->GetNode().SetActive(false);
  if (data.Type == ButtonType::Pay && data.Param != 0) GameServices::Current().ShowItemIcon(_icon, data.Param);
}

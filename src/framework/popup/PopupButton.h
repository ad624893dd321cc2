#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/ButtonData.h"

/// One of the buttons at a window's bottom. Its node is named for its type: "ok", "close", "yes", "no" or "pay".
class PopupButton : public Component {
public:
  /// It has ended when the call returns; an item's icon shows as soon as it has loaded.
  Task<> InitializeAsync(ButtonData data);
  Handle<::Button> Button() const { return _button; }
  FIELDS(_text, _image, _icon, _button)

private:
  Handle<Text> _text;
  Handle<Image> _image;
  Maybe<Image> _icon;  // of the item to pay with
  Handle<::Button> _button;
};

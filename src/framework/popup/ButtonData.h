#pragma once
#include <string>

#include "engine/core/Enum.h"

/// What a button at a window's bottom is for; it gets its picture from that.
ENUM(ButtonType, Default, Close, Yes, No, Pay)

struct ButtonData {
  using ButtonType = ::ButtonType;

  std::string Text;
  ButtonType Type = ButtonType::Default;
  int32_t Param = 0;  ///< Of a `Pay` button: the item whose icon it shows.
  int32_t Price = 0;  ///< So many of them.

  static ButtonData CreatePayButton(int32_t itemId, int32_t count) {
    return {std::to_string(count), ButtonType::Pay, itemId, count};
  }
};

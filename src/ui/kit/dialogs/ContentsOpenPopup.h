#pragma once
#include <string>

#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// Presents a part of the game that has just opened, with its sign of "SpriteAtlas/ContentsIcon".
class ContentsOpenPopup : public PopupBase {
public:
  /// With `autoClose` above 0 it counts so many seconds down and closes by itself.
  Task<> ShowAsync(std::string contents, std::string message, int32_t autoClose);

private:
  void CountDown(int32_t seconds);

  Handle<Image> _sign;
  Handle<Text> _message, _countdown;
  FIELDS(_sign, _message, _countdown)
};

#pragma once
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// A long explanation that scrolls.
class DescPopup : public PopupBase {
  Handle<Text> _desc;
  Handle<ScrollView> _scroll;
  FIELDS(_desc, _scroll)

public:
  /// The text takes no more than this height. Ends when the window has closed.
  Task<> ShowAsync(std::string title, std::string desc, int32_t height);
};

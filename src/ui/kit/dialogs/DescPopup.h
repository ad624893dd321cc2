#pragma once
#include "engine/ui/Box.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

/// A long explanation that scrolls.
class DescPopup : public PopupBase {
  Handle<Text> _desc;
  Handle<Box> _scrollTrm;
  FIELDS(_desc, _scrollTrm)

public:
  /// Ends when the window has closed.
  Task<> ShowAsync(std::string title, std::string desc, int32_t height);
};

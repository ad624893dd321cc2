#pragma once
#include "framework/popup/PopupBase.h"

/// A window with nothing of its own: message boxes put their texts into it. A text too long for the screen gets smaller
/// letters.
class PopupPlain : public PopupBase {
public:
  Task<> ShowAsync() override;
};

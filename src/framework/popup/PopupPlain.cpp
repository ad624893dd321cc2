/*
 * Limits the height of all texts below the window just before it is shown.
 */
#include "framework/popup/PopupPlain.h"

#include "engine/ui/layout/Layout.h"

namespace {
constexpr float highestText = 1350;  // leaves room for head and buttons
}

Task<> PopupPlain::ShowAsync() {
  for (auto& text : GetNode().GetAllBelow<Text>()) {
    Box& box = text->GetBox();
    // The size is read only after settling: 1500 becomes 1350, 900 stays.
    Layout::Settle(box);
    if (box.Size().y > highestText) box.SetHeight(highestText);
  }
  return PopupBase::ShowAsync();
}

/*
 * Fills the window, sets the height of its scrolling part, then shows it and waits for its end.
 */
#include "ui/kit/dialogs/DescPopup.h"

#include "base/screen/UIExtension.h"

Task<> DescPopup::ShowAsync(std::string title, std::string desc, int32_t height) {
  SetTitle(title);
  UIExtension::Set(_desc, desc);
  _scrollTrm->SetHeight(float(height));
  co_await AddBottomCloseButtonAsync();
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

/*
 * Ties the edge buttons and the tabs to popups, and sets the tabs back to the first one after a
 * popup they opened.
 */
#include "sample/hud/MenuBar.h"

#include "framework/ui/ButtonClickEventHelper.h"
#include "sample/window/SampleBladePopup.h"
#include "sample/window/SampleOptionPopup.h"

void MenuBar::Awake() {
  for (auto& button : _buttons) {
    ButtonClickEventHelper::OnClickEvent(button, "se_open").Subscribe(this, [] {
      return SampleBladePopup::OpenAsync();
    });
  }
  ButtonClickEventHelper::OnClickEvent(_options, "se_open").Subscribe(this, [] {
    return SampleOptionPopup::OpenAsync();
  });
  _tabs->ToggleWithoutSendEvent(0);
  _tabs->OnTab().Subscribe(this, [this](int32_t tab) {
    if (tab != 0) LeaveBattleAsync().Forget();
  });
}

Task<> MenuBar::LeaveBattleAsync() {
  co_await SampleBladePopup::OpenAsync();
  // Reached only when the popup's task has ended, and sent without an event.
  _tabs->ToggleWithoutSendEvent(0);
}

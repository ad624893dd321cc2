#include "ui/kit/ShowUntilClosed.h"

#include "engine/ui/widgets/Button.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/text/Localize.h"

Task<> ShowUntilClosed(Handle<PopupBase> window) {
  co_await window->AddBottomCloseButtonAsync();
  co_await window->ShowAsync();
  co_await window->WaitInputAsync();
  co_await window->HideAsync();
}

Task<> ShowUntilClosed(Handle<PopupBase> window, Handle<Button> close) {
  window->SetOutsideToucheClose(false);
  window->AddCloseTask(ButtonClickEventHelper::OnClickEvent(close, "se_close").First(), -1);
  co_await window->ShowAsync();
  ButtonExtensionForAndroidBackButton::SetAndroidBackButton(close);
  co_await window->WaitInputAsync();
  co_await window->HideAsync();
}

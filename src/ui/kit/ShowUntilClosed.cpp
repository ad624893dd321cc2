/*
 * Runs a window from showing to hiding: the ways out are set up, the frame is shown, the answer is
 * awaited and the window is hidden. Each way out has an id, and the wait gives back the id that
 * ended it.
 */
#include "ui/kit/ShowUntilClosed.h"

#include "engine/ui/input/BackKey.h"
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/text/Localize.h"

// These show the frame, not by the window's own `ShowAsync`: that is what calls them.

Task<> ShowUntilClosed(Handle<PopupBase> window) {
  co_await window->AddBottomCloseButtonAsync();
  co_await window->PopupBase::ShowAsync();
  co_await window->WaitInputAsync();
  co_await window->HideAsync();
}

// Shares the longer form below and drops the id.
Task<> ShowUntilClosed(Handle<PopupBase> window, Handle<Button> close) { co_await ShowUntilChosen(window, close); }

Task<int32_t> ShowUntilChosen(Handle<PopupBase> window, Handle<Button> close) {
  window->SetOutsideToucheClose(false);
  // The first click on the close button ends the wait with -1, so other ways out need other ids.
  window->AddCloseTask(ButtonClickEventHelper::OnClickEvent(close, "se_close").First(), -1);
  co_await window->PopupBase::ShowAsync();
  BackKey::Register(close);
  const int32_t choice = co_await window->WaitInputAsync();
  co_await window->HideAsync();
  co_return choice;
}

Task<bool> ShowUntilAnswered(Handle<PopupBase> window, E_Localize yes, E_Localize no) {
  auto yesButton = co_await window->AddBottomButtonAsync({Localize::Get(yes), ButtonType::Yes}, 1);
  auto noButton = co_await window->AddBottomButtonAsync({Localize::Get(no), ButtonType::No}, -1);
  // Yes is added first; with this setting at 1 it moves behind No.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::ButtonYesNoPosition) == 1) yesButton->GetNode().SetAsLastSibling();
  ButtonClickEventHelper::SetClickSound(yesButton->Button());
  ButtonClickEventHelper::SetCloseSound(noButton->Button());

  co_await window->PopupBase::ShowAsync();
  BackKey::Register(noButton->Button());
  // Only 1 counts as Yes, so whatever else ends the wait is a No.
  const bool isYes = co_await window->WaitInputAsync() == 1;
  co_await window->HideAsync();
  co_return isYes;
}

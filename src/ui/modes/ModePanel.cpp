/*
 * Runs one showing of a panel: Begin resets its state, presses go through RunAloneAsync, and
 * setting _closing lets WaitForCloseAsync hide the panel.
 */
#include "ui/modes/ModePanel.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "domain/session/GoAppWatcher.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"

void ModePanel::Awake() {
  ButtonClickEventHelper::OnClickEvent(_close, "se_close").Subscribe(this, [this] { Dismiss(); });
}

void ModePanel::Begin() {
  _dispose.Dispose();
  // A completion still set from the last showing would end the new one at once.
  _closing = {};
  FullScreenPanel::Begin();
}

void ModePanel::Cover() {
  if (!IsOpen()) return;
  if (auto& battle = BattleManager::Instance()) battle->SetBattleScreenMode(false);
}

void ModePanel::Dismiss() {
  if (!_isBusy) Close();
}

void ModePanel::DismissOnResume() {
  if (auto& watcher = App::Watcher()) _dispose.Add(watcher->OnAppResume().Subscribe(this, [this] { Dismiss(); }));
}

Task<> ModePanel::WaitForCloseAsync() {
  co_await _closing;
  co_await HideAsync();
}

Task<> ModePanel::HideAsync() {
  if (!IsShow()) co_return;
  _dispose.Dispose();
  // When hidden from elsewhere, this releases whoever waits in WaitForCloseAsync.
  Close();
  co_await FullScreenPanel::HideAsync();
}

void ModePanel::OnPress(const Handle<Button>& button, std::function<Task<>()> action) {
  if (button)
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, [this, action] { return RunAloneAsync(action); });
}

void ModePanel::OnLook(const Handle<Button>& button, std::function<Task<>()> action) {
  ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, [this, action]() -> Task<> {
    // Has its own flag, so a slow look blocks a second look but no paid action.
    if (_isLooking) co_return;
    const FlagScope looking(_isLooking);
    co_await action();
  });
}

Task<> ModePanel::RunAloneAsync(std::function<Task<>()> action) {
  // Once closing has begun, presses are dropped even while the panel is fading out.
  if (_isBusy || _closing.IsDone()) co_return;
  const FlagScope busy(_isBusy);
  co_await action();
}

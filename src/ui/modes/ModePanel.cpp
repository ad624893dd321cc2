#include "ui/modes/ModePanel.h"

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "domain/session/GoAppWatcher.h"
#include "engine/ui/InterfaceTweens.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "ui/main/BattleUI.h"

namespace {
constexpr float modeFadeSeconds = 0.2f;
}

void ModePanel::Awake() {
  _root->SetAlpha(0);
  ButtonClickEventHelper::OnClickEvent(_close, "se_close").Subscribe(this, [this] { Dismiss(); });
}

void ModePanel::Begin() {
  _dispose.Dispose();
  _isShow = true;
  _closing = {};
  GetNode().SetActive(true);
  GetNode().SetAsLastSibling();
}

Task<> ModePanel::FadeInAsync() { co_await FadeTo(_root, 1, modeFadeSeconds).On(Clock::Real); }

void ModePanel::Cover() {
  if (!_isShow || _closing.IsDone()) return;
  ButtonExtensionForAndroidBackButton::SetAndroidBackButton(_close);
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
  if (!std::exchange(_isShow, false)) co_return;
  _dispose.Dispose();
  Close();
  ButtonExtensionForAndroidBackButton::UnsetAndroidBackButton(_close);
  if (auto& ui = BattleUI::Instance(); ui && ui->Battle() && !ui->IsPanelShow())
    ui->Battle()->SetBattleScreenMode(true);

  co_await FadeTo(_root, 0, modeFadeSeconds).On(Clock::Real);
  if (!_isShow) GetNode().SetActive(false);
}

void ModePanel::OnPress(const Handle<Button>& button, std::function<Task<>()> action) {
  if (button)
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, [this, action] { return RunAloneAsync(action); });
}

Task<> ModePanel::RunAloneAsync(std::function<Task<>()> action) {
  if (_isBusy || _closing.IsDone()) co_return;
  const FlagScope busy(_isBusy);
  co_await action();
}

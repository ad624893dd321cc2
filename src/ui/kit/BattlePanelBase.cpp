/*
 * Runs the showing and hiding of a panel: the flag guards against repeats, the back key is bound
 * while the panel shows, and a fade changes the alpha of its root. A press on a back button goes
 * to one subject that all panels share.
 */
#include "ui/kit/BattlePanelBase.h"

#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "framework/ui/ButtonClickEventHelper.h"

namespace {
constexpr float panelFadeSeconds = 0.2f;

Subject<>& BackPresses() {
  static Subject<> presses;
  return presses;
}
}  // namespace

Observable<>& BattlePanelBase::OnBack() { return BackPresses(); }

void BattlePanelBase::SetAndroidBack() {
  if (_back) ButtonClickEventHelper::OnClickEvent(_back, "se_close").Subscribe(this, [] { BackPresses().Send(); });
}

Task<> BattlePanelBase::ShowAsync() {
  if (_isShow) co_return;
  if (_back) BackKey::Register(_back);
  _isShow = true;
  co_await OnShowAsync();
  _subjectShowComplete.Send();
}

Task<> BattlePanelBase::HideAsync() {
  if (!_isShow) co_return;
  if (_back) BackKey::Unregister(_back);
  _isShow = false;
  _subjectHide.Send();
  co_await OnHideAsync();
}

Task<> BattlePanelBase::OnShowAsync() {
  GetNode().SetActive(true);
  GetNode().SetAsLastSibling();
  co_await Fade(0, 1);
}

Task<> BattlePanelBase::OnHideAsync() {
  co_await Fade(1, 0);
  // Switched off only after the fade, or the panel would vanish at once.
  GetNode().SetActive(false);
}

Tween BattlePanelBase::Fade(float from, float to) {
  // Otherwise two running fades would write the same alpha.
  if (_tw) _tw->Kill();
  _root->SetAlpha(from);
  _tw = FadeTo(_root, to, panelFadeSeconds).On(Clock::Real);
  return *_tw;
}

/*
 * Runs the optional parts of a button's action on each click.
 */
#include "framework/ui/ButtonAction.h"

#include "engine/animation/AnimationReceiver.h"
#include "engine/core/Log.h"
#include "engine/ui/widgets/Button.h"

void ButtonAction::Awake() {
  Get<Button>()->OnClick().Subscribe(this, [this] { Act(); });
}

void ButtonAction::Act() {
  if (_hide) _hide->SetActive(false);
  if (_show) _show->SetActive(true);
  if (_click) _click->Click();
  if (!_target) return;
  // The first receiver that knows the method ends the search, so the error is logged only when
  // none does.
  for (auto& receiver : _target->GetAll<AnimationReceiver>()) {
    if (receiver->CallByName({.Function = _call})) return;
  }
  LogError("nothing on " + _target->Name() + " answers to " + _call);
}

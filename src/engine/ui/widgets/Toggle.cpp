/*
 * Switches a toggle and keeps its group to one at most. Set does the work: it stores the state,
 * shows it, switches off the others and then tells its listeners, so those of the others hear
 * first. Click adds the group's rule that the last one stays on.
 */
#include "engine/ui/widgets/Toggle.h"

void Toggle::Set(bool on, bool notify) {
  if (on == _isOn) return;
  _isOn = on;
  ShowState();
  auto group = GetNode().GetAbove<ToggleGroup>();
  if (on && group) group->SwitchOffOthers(*this, notify);
  if (notify) _subjectChange.Send(on);
}

void Toggle::Click() {
  auto group = GetNode().GetAbove<ToggleGroup>();
  if (!_isOn || !group || group->AllowsNone()) Set(!_isOn);
  Button::Click();
}

void Toggle::ShowState() {
  if (_on) _on->SetActive(_isOn);
  if (_off) _off->SetActive(!_isOn);
}

// ---- Groups

std::vector<Handle<Toggle>> ToggleGroup::Toggles() const {
  std::vector<Handle<Toggle>> toggles = GetNode().GetAllBelow<Toggle>(true);
  // Toggles below a nested group belong to that one.
  std::erase_if(toggles, [this](Handle<Toggle>& toggle) { return toggle->GetNode().GetAbove<ToggleGroup>() != this; });
  return toggles;
}

Handle<Toggle> ToggleGroup::Selected() const {
  for (auto& toggle : Toggles()) {
    if (toggle->IsOn()) return toggle;
  }
  return {};
}

void ToggleGroup::SwitchOffOthers(Toggle& on, bool notify) {
  for (auto& toggle : Toggles()) {
    // A listener told by an earlier Set may have destroyed this toggle.
    if (toggle && toggle != &on) toggle->Set(false, notify);
  }
}

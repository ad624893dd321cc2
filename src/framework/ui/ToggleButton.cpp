/*
 * Keeps its state in the visibility of the mark alone, which clicks flip.
 */
#include "framework/ui/ToggleButton.h"

#include "framework/ui/ButtonClickEventHelper.h"

void ToggleButton::Initialize(bool isOn, const std::string& toggleOnText, const std::string& toggleOffText) {
  if (_toggleOffText) _toggleOffText->SetText(toggleOffText);
  if (_toggleOnText) _toggleOnText->SetText(toggleOnText);
  _toggleMark->SetActive(isOn);
  // Repeated calls renew texts and state; a second subscription would flip the mark twice per
  // click.
  if (std::exchange(_isListening, true)) return;
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] {
    _toggleMark->SetActive(!IsOn());
    _subjectToggle.Send(IsOn());
  });
}

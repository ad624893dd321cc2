#pragma once
#include "engine/ui/widgets/Text.h"
#include "engine/ui/widgets/Toggle.h"
#include "framework/ui/ButtonClickEventHelper.h"

/// A switch with its sound and, where there is room for it, a caption for each state.
class ToggleButton : public Toggle {
public:
  void Initialize(bool isOn, const std::string& onText = "", const std::string& offText = "") {
    if (_toggleOnText) _toggleOnText->SetText(onText);
    if (_toggleOffText) _toggleOffText->SetText(offText);
    Set(isOn, false);
  }
  FIELDS(_toggleOnText, _toggleOffText)

protected:
  void Awake() override { ButtonClickEventHelper::SetClickSound(this); }

private:
  Maybe<Text> _toggleOnText, _toggleOffText;
};

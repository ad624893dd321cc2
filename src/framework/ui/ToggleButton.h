#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"

/// A button that each click switches on or off. It is on while its mark shows.
class ToggleButton : public Component {
public:
  /// From now on clicks switch it. Tells nobody; it may be called again.
  void Initialize(bool isOn, const std::string& toggleOnText = "", const std::string& toggleOffText = "");
  bool IsOn() const { return _toggleMark->IsSelfActive(); }
  /// The player has switched it.
  Observable<bool>& OnToggle() { return _subjectToggle; }
  FIELDS(_button, _toggleMark, _toggleOnText, _toggleOffText)

private:
  Handle<Button> _button;
  Handle<Node> _toggleMark;
  Maybe<Text> _toggleOnText, _toggleOffText;
  Subject<bool> _subjectToggle;
  bool _isListening = false;
};

#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"

/// Lets the battle call each boss by itself. It is on while its mark shows.
class AutoBossBattleButton : public Component {
public:
  void Initialize(bool isOn);
  /// The battle has switched it off; nobody is told.
  void SetFail();
  /// The player has switched it.
  Observable<bool>& OnToggle() { return _subjectToggle; }

private:
  Task<> ToggleAsync();

  Subject<bool> _subjectToggle;
  Subscription _clicks;

  Handle<Button> _autoBattleButton;
  Handle<Node> _txtAutoBattleOff, _autoBattleMark, _failMark;
  FIELDS(_autoBattleButton, _txtAutoBattleOff, _autoBattleMark, _failMark)
};

#pragma once
#include "engine/ui/widgets/Button.h"

class ToggleGroup;

/// A button that is on or off. Each state may have a node of its own that shows in it.
class Toggle : public Button {
public:
  bool IsOn() const { return _isOn; }
  /// In a group, the others go off with it. Without `notify` nobody is told, those of the others neither.
  void Set(bool on, bool notify = true);
  Observable<bool>& OnChange() { return _subjectChange; }

  /// Changes the state, then does what a click does. In a group one stays on, unless it allows none.
  bool TakesPress() const override { return true; }
  void Click() override;
  FIELDS(_isOn, _on, _off)

protected:
  void OnFieldsSet() override { ShowState(); }

private:
  void ShowState();

  bool _isOn = false;
  Maybe<Node> _on, _off;
  Subject<bool> _subjectChange;
};

/// Of all toggles below it at most one is on. It never switches one on by itself.
class ToggleGroup : public Component {
public:
  Handle<Toggle> Selected() const;
  bool AllowsNone() const { return _allowNone; }
  FIELDS(_allowNone)

private:
  friend class Toggle;
  void SwitchOffOthers(Toggle& on, bool notify);
  std::vector<Handle<Toggle>> Toggles() const;

  bool _allowNone = false;
};

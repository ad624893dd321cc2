#pragma once
#include "framework/ui/TabButtonController.h"

/// Opens the windows: by the buttons along the edges, and by the tabs below, of which the first is the battle itself.
class MenuBar : public Component {
  std::vector<Handle<Button>> _buttons;
  Handle<Button> _options;
  Handle<TabButtonController> _tabs;
  FIELDS(_buttons, _options, _tabs)

protected:
  void Awake() override;

private:
  Task<> LeaveBattleAsync();
};

#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"

/// A sign for one page, with a look for each state.
class ToggleIndicatorItem : public Component {
  Maybe<Node> _activeView, _inactiveView;
  FIELDS(_activeView, _inactiveView)

public:
  void UpdateView(bool active) {
    if (_activeView) _activeView->SetActive(active);
    if (_inactiveView) _inactiveView->SetActive(!active);
  }
};

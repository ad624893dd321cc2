#pragma once
#include "engine/scene/Component.h"

/// The tabs below: the first one is the battle itself, the others open a window over it.
class MenuBar : public Component {
  std::string _window;
  FIELDS(_window)

protected:
  void Awake() override;
};

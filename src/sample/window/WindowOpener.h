#pragma once
#include "engine/ui/widgets/Button.h"
#include "sample/window/OverlayWindow.h"

/// Makes the button on its node open a window.
class WindowOpener : public Component {
  std::string _window;
  FIELDS(_window)

protected:
  void Awake() override {
    Get<Button>()->OnClick().Subscribe(this, [this] { OverlayWindow::Open(_window); });
  }
};

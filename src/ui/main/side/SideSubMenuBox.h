#pragma once
#include "engine/core/Subject.h"
#include "ui/kit/SlidingBox.h"

class SideButton;

/// A box of further buttons, which closes when one of them is used. Its mark shows while any of them has a badge.
class SideSubMenuBox : public SlidingBox {
public:
  Task<> InitializeAsync();
  void Check();

private:
  std::vector<Handle<SideButton>> _buttons;
  Subscriptions _dispose;
};

#pragma once
#include "engine/ui/Element.h"

/// Catches touches without being seen: the cover behind a window, the area of a joystick.
class TouchArea : public Element {
public:
  bool MakesNode() const override { return true; }
  bool CatchesTouch(float alpha) const override { return true; }
};

#include "engine/ui/layout/TallBox.h"

#include "engine/ui/Interface.h"

float TallBox::MoreHeight() {
  return float(Interface::ScreenSize().y) / Interface::ScreenScale() - Interface::Reference.y;
}

float TallBox::ContentSize(int axis) { return axis == 0 ? -1 : _height + MoreHeight(); }

#include "engine/ui/layout/TallBox.h"

#include "engine/ui/Interface.h"

float TallBox::ContentSize(int axis) {
  if (axis == 0) return -1;
  return _height + float(Interface::ScreenSize().y) / Interface::ScreenScale() - Interface::Reference.y;
}

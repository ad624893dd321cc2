#include "engine/ui/layout/Stack.h"

#include <algorithm>

#include "engine/ui/layout/Layout.h"

void Stack::SetSpacing(float spacing) {
  _spacing = spacing;
  GetBox().MarkForLayout();
}

void Stack::SetPadding(Vec4 padding) {
  _padding = padding;
  GetBox().MarkForLayout();
}

float Stack::ContentSize(int axis) {
  float along = 0, widest = 0;
  GetBox().ForEachChild([&](Box& child) {
    float wanted = Layout::Wanted(child, axis);
    along += wanted + _spacing;
    widest = std::max(widest, wanted);
  });
  return _padding[axis] + _padding[axis + 2] + (axis == int(_direction) ? std::max(0.0f, along - _spacing) : widest);
}

void Stack::Arrange(int axis) {
  float room = GetBox().Size()[axis] - _padding[axis] - _padding[axis + 2];
  if (axis != int(_direction)) {
    GetBox().ForEachChild([&](Box& child) {
      bool fills = Layout::IsFlexible(child, axis);
      float size = fills ? room : std::min(Layout::Wanted(child, axis), std::max(room, 0.0f));
      Layout::Give(child, axis, _padding[axis] + (room - size) * _align.At[axis], size);
    });
    return;
  }

  float rest = room + _spacing;
  int flexible = 0;
  GetBox().ForEachChild([&](Box& child) {
    bool fills = Layout::IsFlexible(child, axis);
    flexible += fills;
    rest -= _spacing + (fills ? 0 : Layout::Wanted(child, axis));
  });
  float share = flexible ? std::max(0.0f, rest / float(flexible)) : 0;
  bool down = _direction == StackDirection::Down;
  float free = flexible ? std::min(rest, 0.0f) : rest;
  float at = down ? _padding[axis] + room - free * (1 - _align.At[axis]) : _padding[axis] + free * _align.At[axis];
  GetBox().ForEachChild([&](Box& child) {
    float size = Layout::IsFlexible(child, axis) ? share : Layout::Wanted(child, axis);
    Layout::Give(child, axis, down ? at - size : at, size);
    at += down ? -size - _spacing : size + _spacing;
  });
}

/*
 * Places children one after another along the stack's axis and aligns each by itself across it.
 * `ContentSize` adds up their wishes along the axis and takes the largest across it. `Arrange`
 * first sums up what is left, then hands out sizes and places in a second walk.
 */
#include "engine/ui/layout/Stack.h"

#include <algorithm>

#include "engine/ui/layout/Layout.h"

void Stack::SetSpacing(float spacing) {
  _spacing = spacing;
  GetBox().MarkForLayout();
}

void Stack::SetPadding(Edges padding) {
  _padding = padding;
  GetBox().MarkForLayout();
}

float Stack::Align(int axis) const {
  if (!std::isnan(_align.At[axis])) return _align.At[axis];
  // An unset alignment is NaN. Along the axis it becomes the start, which is the high end (1) for
  // Down and Left.
  return axis == Axis() ? float(StartsHigh()) : 0.5f;
}

std::pair<float, float> Stack::Room(int axis) const {
  const float all = GetBox().Size()[axis] - _padding.Both(axis), room = axis == 0 ? std::min(all, _widest) : all;
  // With 1000 units, no padding and a widest of 600, the room begins at 200.
  return {_padding.Widths[axis] + (all - room) / 2, room};
}

float Stack::ContentSize(int axis) {
  float along = 0, widest = 0;
  Layout::ForEach(GetBox(), [&](Box& child) {
    float wanted = Layout::Wanted(child, axis);
    along += wanted + _spacing;
    widest = std::max(widest, wanted);
  });
  return _padding.Both(axis) + (axis == Axis() ? std::max(0.0f, along - _spacing) : widest);
}

void Stack::Arrange(int axis) {
  const auto [low, room] = Room(axis);
  if (axis != Axis()) {
    Layout::ForEach(GetBox(), [&](Box& child) {
      bool fills = Layout::IsFlexible(child, axis);
      float size = fills ? room : std::min(Layout::Wanted(child, axis), std::max(room, 0.0f));
      Layout::Give(child, axis, low + (room - size) * Align(axis), size);
    });
    return;
  }

  // One spacing is added because the loop takes one off for each child, though there is one gap
  // fewer.
  float rest = room + _spacing;
  int flexible = 0;
  float yielding = 0;
  Layout::ForEach(GetBox(), [&](Box& child) {
    bool fills = Layout::IsFlexible(child, axis);
    flexible += fills;
    rest -= _spacing + (fills ? 0 : Layout::Wanted(child, axis));
    if (_squeeze && Layout::FitsContent(child, axis)) yielding += Layout::Wanted(child, axis);
  });
  // With a room of 300, no spacing, a fixed child of 100 and a yielding one of 250, the lack is 50
  // and the second shrinks by 1 - 50 / 250 to 200.
  const float lack = std::clamp(-rest, 0.0f, yielding);
  rest += lack;
  float share = flexible ? std::max(0.0f, rest / float(flexible)) : 0;
  bool back = StartsHigh();
  // Fill children use up any surplus, so only an overflow is left to align.
  float free = flexible ? std::min(rest, 0.0f) : rest;
  float at = back ? low + room - free * (1 - Align(axis)) : low + free * Align(axis);
  Layout::ForEach(GetBox(), [&](Box& child) {
    float size = Layout::IsFlexible(child, axis) ? share : Layout::Wanted(child, axis);
    if (lack > 0 && Layout::FitsContent(child, axis)) size *= 1 - lack / yielding;
    Layout::Give(child, axis, back ? at - size : at, size);
    at += back ? -size - _spacing : size + _spacing;
  });
}

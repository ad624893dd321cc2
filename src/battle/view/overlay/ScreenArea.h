#pragma once
#include "engine/ui/Box.h"

/// What views of the overlay cover, in pixels.
namespace ScreenArea {
inline Rect Of(const Node& view) {
  const auto corners = Box::Of(view)->Corners();
  return {corners[0], corners[2] - corners[0]};
}

inline bool Overlap(const Rect& a, const Rect& b) {
  return a.Min.x < b.Max().x && b.Min.x < a.Max().x && a.Min.y < b.Max().y && b.Min.y < a.Max().y;
}
}  // namespace ScreenArea

/*
 * Draws a rounded bar to the right of a vertical view's window, worked out anew from the view's
 * range and offset at each drawing.
 */
#include "engine/ui/lists/ScrollBar.h"

#include <algorithm>

#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/paint/Painter.h"

void ScrollBar::Draw(Painter& painter, const Inherited& inherited) {
  constexpr float gap = 8, width = 12, leastHeight = 60, leastRange = 8;
  const auto view = GetNode().Get<ScrollView>();
  const float range = view && view->IsVertical() ? view->Range().y : 0;
  if (range < leastRange) return;

  const Rect window = GetBox().Area();
  // Window 400 and range 400 give 200: half of the content is in view.
  const float height = std::max(leastHeight, window.Size.y * window.Size.y / (window.Size.y + range));
  const float way = (window.Size.y - height) * std::clamp(view->Offset().y / range, 0.0f, 1.0f);
  painter.DrawFrame({{window.Max().x + gap, window.Max().y - way - height}, {width, height}},
                    {.Fill = _color.WithAlpha(_color.A * 0.45f), .Radii = Vec4(width)});
}

/*
 * Turns a share of the whole into the bar's width and keeps the focus at its right edge, again
 * whenever the container's width changes.
 */
#include "framework/ui/values/Gauge.h"

#include "engine/ui/widgets/Image.h"

Handle<Box> Gauge::FocusTransform() {
  if (_focus) return _focus;
  _focus = Node::Create("Focus(Runtime Created)", _container->GetNode())->Add<Box>().get();
  _focus->SetAnchors({{0, 0.5f}, {0, 0.5f}});
  _focus->SetPivot({0.5f, 0.5f});
  _focus->SetX(RightEdge(float(Value())));
  return _focus;
}

float Gauge::StartBorderSize() const {
  auto image = _bar->Get<Image>();
  return _startToBorderSpace && image ? image->EndsWidth() / _bar->GetNode().LocalScale().x : 0;
}

float Gauge::RightEdge(float value) const {
  if (!(value > 0)) return _paddingX;
  const float border = StartBorderSize();
  // In a container of 200 with scale 1, border 20 and padding 5 this is 170, and 0.5 ends at 5 +
  // 20 + 85 = 110.
  const float barWidth = _container->Size().x / _bar->GetNode().LocalScale().x - border - 2 * _paddingX;
  return _paddingX + border + barWidth * value;
}

void Gauge::Show(double value) {
  _shownIn = _container->Size().x;
  const float right = RightEdge(float(value));
  _bar->SetWidth(right - _paddingX);
  // Comes after the width, since the place goes by the bar's new size.
  _bar->SetX(_paddingX + _bar->Pivot().x * _bar->Size().x);
  if (_focus) _focus->SetX(right);
}

/// A container in a row gets its width only from the layout.
void Gauge::LateUpdate() {
  if (_container->Size().x != _shownIn) Show(Value());
}

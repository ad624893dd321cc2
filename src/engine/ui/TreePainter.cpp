/*
 * Walks a tree of boxes and paints each before its children, handing down what they inherit by
 * value, so that siblings don't affect each other.
 */
#include "engine/ui/TreePainter.h"

#include "engine/ui/paint/Painter.h"

void TreePainter::Place(const Node& node, Vec3 shift) {
  Matrix2D place = _view.Of(node.LocalToWorld());
  place.Move += _view.Direction(shift);
  _painter.SetTransform(place);
}

void TreePainter::Draw(Box& box, Inherited inherited) {
  // These two concern one node only and must not reach its children.
  inherited.Sunk = 0;
  inherited.Usable = true;
  auto& elements = box.Elements();
  // All elements have their say before the first one draws, so their order on the node doesn't
  // matter for alpha.
  for (Element* element : elements) {
    if (element->IsEnabled()) element->Affect(inherited);
    if (!element->IsEnabled() && element->IsSwitch()) return;
  }
  if (inherited.Alpha <= 0) return;

  if (inherited.Effect != _effect) {
    _effect = inherited.Effect;
    // The effect's area is in the units of another node, so that node's transform goes in first;
    // the box sets its own again below.
    if (_effect) Place(*inherited.EffectPlace, inherited.Shift);
    _painter.SetEffect(_effect ? *_effect : PaintEffect{});
  }
  if (!elements.empty()) {
    Place(box.GetNode(), inherited.Shift);
    _painter.SetAlpha(inherited.Alpha);
  }
  for (Element* element : elements) {
    if (element->IsEnabled()) element->Draw(_painter, inherited);
  }
  if (box.GetNode().Children().empty()) return;
  auto isClip = [](Element* element) { return element->IsEnabled() && !element->ClipsSiblings(); };
  for (Element* element : elements) {
    if (isClip(element)) element->BeginClip(_painter);
  }
  DrawChildren(box, inherited);
  for (Element* element : elements) {
    if (isClip(element)) element->EndClip(_painter);
  }
}

void TreePainter::DrawChildren(Box& box, const Inherited& inherited) {
  std::vector<Element*> clips;
  box.ForEachChild([&](Box& child) {
    Draw(child, inherited);
    for (Element* element : child.Elements()) {
      if (!element->IsEnabled() || !element->ClipsSiblings()) continue;
      // Drawing the child's subtree has left another transform in the painter.
      Place(child.GetNode(), inherited.Shift);
      element->BeginClip(_painter);
      clips.push_back(element);
    }
  });
  for (Element* clip : clips) clip->EndClip(_painter);
}

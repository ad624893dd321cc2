#pragma once
#include "engine/ui/Element.h"

/// Draws boxes with all below them, each node over its parent and its earlier siblings.
class TreePainter {
public:
  explicit TreePainter(Painter& painter) : _painter(painter) {}
  void Draw(Box& box, Inherited inherited);

private:
  void DrawChildren(Box& box, const Inherited& inherited);
  void Place(const Node& node, Vec2 shift);

  Painter& _painter;
  const PaintEffect* _effect = nullptr;
};

#pragma once
#include "engine/ui/CanvasView.h"
#include "engine/ui/Element.h"

/// Draws boxes with all below them, each node over its parent and its earlier siblings.
class TreePainter {
public:
  TreePainter(Painter& painter, const CanvasView& view) : _painter(painter), _view(view) {}
  void Draw(Box& box, Inherited inherited);

private:
  void DrawChildren(Box& box, const Inherited& inherited);
  void Place(const Node& node, Vec3 shift);

  Painter& _painter;
  CanvasView _view;
  const PaintEffect* _effect = nullptr;
};

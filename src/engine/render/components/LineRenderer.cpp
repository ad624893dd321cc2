/*
 * Turns the stored points into a ribbon of the draw list, taking them through the node's transform
 * first unless they are in world space.
 */
#include "engine/render/components/LineRenderer.h"

#include "engine/scene/Node.h"

std::vector<Vec3> LineRenderer::WorldPoints() const {
  std::vector<Vec3> points = _points;
  if (!WorldSpace)
    for (Vec3& point : points) point = GetNode().ToWorld(point);
  return points;
}

Bounds LineRenderer::WorldBounds() const {
  Bounds bounds;
  for (Vec3 point : WorldPoints()) bounds.Add(point);
  return bounds;
}

void LineRenderer::Collect(DrawList& list) {
  const size_t before = list.Ribbons.size();
  DrawLine(WorldPoints(), *this, &EffectArt::Line(Form), GetNode().Layer(), list);
  // With too few points no ribbon is added, and back() would be another renderer's, or none at
  // all.
  if (list.Ribbons.size() > before) list.Ribbons.back().Order = Order;
}

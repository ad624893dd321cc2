/*
 * Remembers where the node has been and shows it as a ribbon: late updates feed the points,
 * collecting reads them.
 */
#include "engine/render/components/TrailRenderer.h"

#include "engine/core/Time.h"
#include "engine/scene/Node.h"

void TrailRenderer::OnEnable() {
  Renderer::OnEnable();
  // Otherwise a band could stretch from where the node was switched off to where it comes back.
  Clear();
}

Bounds TrailRenderer::WorldBounds() const {
  Bounds bounds;
  bounds.Add(GetNode().Position());
  for (Vec3 point : _points.Points()) bounds.Add(point);
  return bounds;
}

void TrailRenderer::LateUpdate() {
  if (!Gpu::IsOpen()) return Renderer::LateUpdate();  // and is called no more
  _points.Add(GetNode().Position(), Time::Now(), Lifetime, MinDistance);
}

void TrailRenderer::Collect(DrawList& list) {
  const size_t before = list.Ribbons.size();
  DrawLine(_points.Points(), *this, &EffectArt::Line(Form), GetNode().Layer(), list);
  // If no ribbon was added, back() would be another renderer's.
  if (list.Ribbons.size() > before) list.Ribbons.back().Order = Order;
}

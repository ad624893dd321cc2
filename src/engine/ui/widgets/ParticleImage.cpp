/*
 * Runs a particle emitter on the interface and paints its quads as pictures through the painter.
 * The component is itself the settings that the emitter reads. Once the emitter is no longer
 * alive, Update neither steps nor asks for a redraw, until OnEnable clears and restarts it.
 */
#include "engine/ui/widgets/ParticleImage.h"

#include <glm/geometric.hpp>

#include "engine/ui/paint/Painter.h"

namespace {
Color Unpack(uint32_t color) {
  // Red sits in the lowest byte, alpha in the highest: 0xFF0000FF is opaque red.
  auto part = [=](int shift) { return float(color >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}
}  // namespace

ParticleImage::ParticleImage() {
  Speed = 300;
  Size = 40;
  Extent = Vec3(10);
}

void ParticleImage::OnEnable() {
  _emitter.Clear();
  _emitter.Play();
}

void ParticleImage::Update() {
  if (!_emitter.IsAlive()) return;
  // In the world effects spray forward and spread over the ground; here the screen takes the place of both.
  static const Mat4 upright = Transform(Vec3(0), Euler({-90, 0, 0}), Vec3(1));
  _emitter.Step(Time::Delta(_clock), *this, Shape == EmitterShape::Box ? Mat4(1) : upright, Gpu::IsOpen());
  Redraw();
}

void ParticleImage::Draw(Painter& painter, const Inherited&) {
  _drawn.Clear();
  _emitter.Draw(*this, Mat4(1), 0, _drawn);
  const Matrix2D place = painter.Transform();
  // Four vertices make one quad; its corners 0, 1 and 3 give the origin and both edges, whose
  // directions become the axes of the transform.
  for (size_t i = 0; i < _drawn.RibbonVertices.size(); i += 4) {
    const RibbonVertex* corner = &_drawn.RibbonVertices[i];
    Vec2 low = corner[0].Offset, right = corner[1].Offset - low, up = corner[3].Offset - low;
    Vec2 size(glm::length(right), glm::length(up));
    // A quad without width or height would divide by zero below.
    if (size.x <= 0 || size.y <= 0) continue;
    painter.SetTransform(place * Matrix2D{right / size.x, up / size.y, Vec2(corner->Position) + low});
    Rect uv{corner[0].Uv, corner[2].Uv - corner[0].Uv};
    painter.DrawPicture({Vec2(0), size}, EffectArt::Particles(), Unpack(corner->Color), false, uv);
  }
  painter.SetTransform(place);
}

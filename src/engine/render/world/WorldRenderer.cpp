/*
 * Draws one view into its share of the target, solids first, so that what is blended later finds
 * the picture behind it already there.
 */
#include "engine/render/world/WorldRenderer.h"

void WorldRenderer::Draw(const DrawList& list, const CameraView& view, const RenderTarget* target) {
  if (!Gpu::IsOpen()) return;
  const Int2 size = target ? target->Size() : Gpu::ScreenSize();
  const Rect area{view.Area.Min * Vec2(size), view.Area.Size * Vec2(size)};
  Gpu::Draw(target);
  Gpu::SetViewport(area);
  Gpu::SetClip(area);
  Gpu::Clear(view.Background);

  // Comes before the mesh draws, which get no list of their own.
  _meshes.Gather(list, view, size);
  _meshes.DrawSolids();
  _ribbons.Draw(list, view, size, true);
  _meshes.DrawShadows();
  _meshes.DrawTransparent();
  _ribbons.Draw(list, view, size, false);
  // Lifts the clip, which would otherwise still cut what is drawn next.
  Gpu::SetClip({});
}

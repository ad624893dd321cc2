#pragma once
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/world/CameraView.h"
#include "engine/render/world/DrawList.h"
#include "engine/render/world/MeshPass.h"
#include "engine/render/world/RibbonPass.h"

/// Draws a list of things as a view sees them, into a target or onto the screen. Does nothing without a display.
class WorldRenderer {
public:
  void Draw(const DrawList& list, const CameraView& view, const RenderTarget* target = nullptr);

private:
  MeshPass _meshes;
  RibbonPass _ribbons;
};

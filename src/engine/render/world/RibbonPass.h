#pragma once
#include <vector>

#include "engine/render/gpu/Geometry.h"
#include "engine/render/gpu/Shader.h"
#include "engine/render/world/CameraView.h"
#include "engine/render/world/DrawList.h"

/// Draws what is blended over the world, the farthest first. Neighbours in this order that share a texture share a
/// call.
class RibbonPass {
public:
  /// First what lies on the ground, later the rest.
  void Draw(const DrawList& list, const CameraView& view, Int2 target, bool ground);

private:
  void Begin();
  /// Puts what the view sees in its order.
  void Choose(const DrawList& list, const CameraView& view, Int2 target, bool ground);
  /// Gives that to the GPU.
  void Pack(const DrawList& list);
  static bool IsSeen(const RibbonItem& item, const DrawList& list, const ViewRoom& room);

  Shader _shader;
  Geometry _geometry;
  Texture _white;
  std::vector<const RibbonItem*> _order;
  std::vector<RibbonVertex> _vertices;
  std::vector<uint32_t> _indices;
};

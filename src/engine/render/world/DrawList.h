#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/render/mesh/Mesh.h"
#include "engine/render/world/Material.h"

/// Four bytes, red first, as the GPU reads them.
uint32_t PackColor(Color color);

/// One mesh in the world. The pointers must live until the list is drawn.
struct MeshItem {
  Mesh* Form = nullptr;
  const Material* Look = nullptr;
  const MaterialValues* Own = nullptr;  ///< May be null.
  Mat4 Place{1};
  Color Tint;                      ///< Multiplied with the albedo.
  float Outline = -1, Shine = -1;  ///< Below 0 those of the material.
  int Layer = 0;
  bool CastsShadow = false;
};

struct LightItem {
  Vec3 Direction{0, -1, 0};  ///< Where a directional light shines.
  Vec3 Position{0, 0, 0};    ///< Of a point light.
  float Range = 0;           ///< Of a point light; 0 makes the light directional.
  Color Tint;
  float Intensity = 1;
  uint32_t Layers = ~0u;      ///< What it lights.
  uint32_t ShadowLayers = 0;  ///< What throws a real shadow, whether the renderer asks for it or not.
  bool CastsShadows = false;
};

/// A corner of something flat that is blended over the world: sprites, particles, trails, lines.
struct RibbonVertex {
  Vec3 Position;
  Vec2 Uv;
  uint32_t Color = ~0u;  ///< Four bytes, red first.
  Vec2 Offset{0, 0};     ///< From the position to the right and upwards on the screen, in world units.
  Vec3 Along{0, 0, 0};  ///< Where set, "upwards" is this way in the world, and "right" across it: for beams and trails.
};

/// Triangles of the list's common vertices that share a texture.
struct RibbonItem {
  const Texture* Picture = nullptr;  ///< White where there is none.
  Blend Mix = Blend::Alpha;
  int Layer = 0;
  int Order = 0;         ///< Higher ones are drawn later, whatever their distance.
  Vec3 Center{0, 0, 0};  ///< Decides which of two is nearer.
  uint32_t FirstIndex = 0, IndexCount = 0;
  uint32_t FirstVertex = 0, VertexCount = 0;
  bool DepthTest = true;
  bool IsGround = false;  ///< Lies under all shadows.
};

/// Distance and height dye what the world's cameras see; strongest where both say so.
struct FogSettings {
  bool Enabled = false;
  Color Start, End, Directional;
  float DistanceStart = 0, DistanceEnd = 100, DistanceFalloff = 1;
  float HeightStart = 0, HeightEnd = 100, HeightFalloff = 1;
  Vec3 LightDirection{0, -1, 0};
};

/// Everything that can be seen in a frame. Filled once, drawn by each camera.
struct DrawList {
  std::vector<MeshItem> Meshes;
  std::vector<LightItem> Lights;
  std::vector<RibbonItem> Ribbons;
  std::vector<RibbonVertex> RibbonVertices;
  std::vector<uint32_t> RibbonIndices;
  FogSettings Fog;

  void Clear();
  /// Starts a ribbon; corners and triangles added from here on belong to it.
  RibbonItem& BeginRibbon(const Texture* picture, Blend mix, int layer);
  void AddQuad(const RibbonVertex (&corners)[4]);
  /// Joins two corners on to the two added last, or begins with them.
  void AddPair(RibbonVertex left, RibbonVertex right, bool isFirst);
};

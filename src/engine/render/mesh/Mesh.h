#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Vector.h"
#include "engine/render/gpu/Geometry.h"

/// The surface of one rigid part in its own space. `Add` turns triangles the right way round by their normals, so that
/// a generator needn't care.
struct MeshData {
  struct Vertex {
    Vec3 Position;
    Vec3 Normal;
    Vec2 Uv{0, 0};
  };

  std::vector<Vertex> Vertices;
  std::vector<uint16_t> Indices;

  uint16_t AddVertex(Vec3 position, Vec3 normal, Vec2 uv = {0, 0});
  void AddTriangle(uint16_t a, uint16_t b, uint16_t c);
  void AddQuad(uint16_t a, uint16_t b, uint16_t c, uint16_t d);
};

/// Triangles that many renderers share. Behind the surface the index list goes on with its shell: the same triangles
/// inside out, which the vertex stage swells by the outline's width. So one instanced call draws all copies with their
/// outlines.
class Mesh : public Object {
public:
  explicit Mesh(MeshData data);

  /// Makes the same form with more corners, for pictures in which it is big; called when it is first needed.
  void SetFiner(std::function<Ref<Mesh>()> make) { _makeFiner = std::move(make); }
  /// That form, or this one where there is none.
  Mesh& Finer();

  const Bounds& Box() const { return _box; }
  /// Distance of the farthest point from the box's centre.
  float Radius() const { return _radius; }
  const MeshData& Data() const { return _data; }

  size_t SurfaceIndices() const { return _surfaceIndices; }
  size_t ShellIndices() const { return _data.Indices.size() - _surfaceIndices; }
  /// Made at the first call; instances are laid out as `MeshInstance`.
  Geometry& OnGpu();

private:
  void AddShell();

  MeshData _data;
  size_t _surfaceIndices = 0;
  std::function<Ref<Mesh>()> _makeFiner;
  Ref<Mesh> _finer;
  Bounds _box;
  float _radius = 0;
  Geometry _geometry;
};

/// What differs between the copies of a mesh that one call draws. The colours are final: light and fog were worked out
/// for the whole part, because a toy has many corners and one place. Four bytes each, red first.
struct MeshInstance {
  Vec4 Rows[3];  ///< The upper rows of the matrix into the world.
  uint32_t Light, Shade, Rim, Outline;
  uint32_t Iridescence;
  float RimEdge, RimOnLight, OutlineWidth;  ///< The width in pixels.
  float Shine, IridescenceSize;
  float OutlineLift;  ///< How much nearer to the viewer than it is the outline is sorted, in world units.
};

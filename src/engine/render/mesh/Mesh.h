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

  /// Of a convex body that is a part of the whole. At a cut it touches the next one.
  struct BodyVertex {
    uint16_t Vertex;
    bool IsCut = false;
  };

  std::vector<Vertex> Vertices;
  std::vector<uint16_t> Indices;
  /// What a hollow surface is cut into, for its outline. None where it is one convex body itself.
  std::vector<std::vector<BodyVertex>> Bodies;

  uint16_t AddVertex(Vec3 position, Vec3 normal, Vec2 uv = {0, 0});
  void AddTriangle(uint16_t a, uint16_t b, uint16_t c);
  void AddQuad(uint16_t a, uint16_t b, uint16_t c, uint16_t d);
};

/// Triangles that many renderers share, so that one instanced call draws all copies.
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
  struct Corner {
    Vec3 Position;
    bool IsCut = false;  ///< The form goes on in another body.
  };
  /// The convex bodies that it consists of, each by its corners; a flat mesh has none.
  const std::vector<std::vector<Corner>>& Bodies() const { return _bodies; }

  /// Made at the first call; instances are laid out as `MeshInstance`.
  Geometry& OnGpu();

private:
  void FindBodies();

  MeshData _data;
  std::vector<std::vector<Corner>> _bodies;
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
  uint32_t Light, Shade, Rim;
  uint32_t Iridescence;
  float RimEdge, RimOnLight;
  float Shine, IridescenceSize;
};

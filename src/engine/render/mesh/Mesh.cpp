#include "engine/render/mesh/Mesh.h"

#include <glm/geometric.hpp>

#include <map>
#include <stdexcept>
#include <tuple>

uint16_t MeshData::AddVertex(Vec3 position, Vec3 normal, Vec2 uv) {
  if (Vertices.size() > 0xffff) throw std::length_error("A mesh holds at most 65,536 vertices");
  Vertices.push_back({.Position = position, .Normal = normal, .Uv = uv});
  return uint16_t(Vertices.size() - 1);
}

void MeshData::AddTriangle(uint16_t a, uint16_t b, uint16_t c) {
  const Vertex &va = Vertices[a], &vb = Vertices[b], &vc = Vertices[c];
  const Vec3 across = glm::cross(vb.Position - va.Position, vc.Position - va.Position);
  if (glm::dot(across, across) < 1e-16f) return;
  // Axes with z forward are left-handed: seen from outside, the cross product of a triangle in order points inwards.
  if (glm::dot(across, va.Normal + vb.Normal + vc.Normal) > 0) std::swap(b, c);
  Indices.insert(Indices.end(), {a, b, c});
}

void MeshData::AddQuad(uint16_t a, uint16_t b, uint16_t c, uint16_t d) {
  AddTriangle(a, b, c);
  AddTriangle(a, c, d);
}

Mesh::Mesh(MeshData data) : _data(std::move(data)), _surfaceIndices(_data.Indices.size()) {
  for (const MeshData::Vertex& vertex : _data.Vertices) _box.Add(vertex.Position);
  for (const MeshData::Vertex& vertex : _data.Vertices)
    _radius = std::max(_radius, Distance(vertex.Position, _box.Center()));
  AddShell();
}

Mesh& Mesh::Finer() {
  if (!_finer && _makeFiner) _finer = std::exchange(_makeFiner, nullptr)();
  return _finer ? *_finer : *this;
}

/// The shell is one closed skin: vertices that meet in a point share the mean of their normals, or it would tear at
/// edges.
void Mesh::AddShell() {
  const auto place = [](Vec3 p) {
    const auto round = [](float x) { return int32_t(std::lround(x * 4096)); };
    return std::tuple(round(p.x), round(p.y), round(p.z));
  };
  std::map<std::tuple<int32_t, int32_t, int32_t>, uint16_t> merged;
  std::vector<uint16_t> shellOf;
  const size_t surfaceVertices = _data.Vertices.size();
  for (size_t i = 0; i < surfaceVertices; ++i) {
    const MeshData::Vertex vertex = _data.Vertices[i];
    const auto [entry, isNew] = merged.try_emplace(place(vertex.Position), uint16_t(_data.Vertices.size()));
    if (isNew) {
      _data.AddVertex(vertex.Position, {0, 0, 0});
    }
    _data.Vertices[entry->second].Normal += vertex.Normal;
    shellOf.push_back(entry->second);
  }
  for (size_t i = surfaceVertices; i < _data.Vertices.size(); ++i)
    _data.Vertices[i].Normal = Normalize(_data.Vertices[i].Normal);

  for (size_t i = 0; i < _surfaceIndices; i += 3) {
    const uint16_t a = shellOf[_data.Indices[i]], b = shellOf[_data.Indices[i + 1]], c = shellOf[_data.Indices[i + 2]];
    if (a != b && b != c && c != a) _data.Indices.insert(_data.Indices.end(), {a, c, b});
  }
}

Geometry& Mesh::OnGpu() {
  if (_geometry.IsValid() || !Gpu::IsOpen()) return _geometry;
  using Kind = VertexField::Kind;
  static const VertexField vertex[] = {{0, 3, offsetof(MeshData::Vertex, Position)},
                                       {1, 3, offsetof(MeshData::Vertex, Normal)},
                                       {2, 2, offsetof(MeshData::Vertex, Uv)}};
  static const VertexField instance[] = {{3, 4, offsetof(MeshInstance, Rows)},
                                         {4, 4, offsetof(MeshInstance, Rows) + 16},
                                         {5, 4, offsetof(MeshInstance, Rows) + 32},
                                         {6, 4, offsetof(MeshInstance, Light), Kind::Byte},
                                         {7, 4, offsetof(MeshInstance, Shade), Kind::Byte},
                                         {8, 4, offsetof(MeshInstance, Rim), Kind::Byte},
                                         {9, 4, offsetof(MeshInstance, Outline), Kind::Byte},
                                         {10, 4, offsetof(MeshInstance, Iridescence), Kind::Byte},
                                         {11, 3, offsetof(MeshInstance, RimEdge)},
                                         {12, 3, offsetof(MeshInstance, Shine)}};
  _geometry = Geometry(sizeof(MeshData::Vertex), vertex, sizeof(MeshInstance), instance);
  _geometry.SetVertices(std::span<const MeshData::Vertex>(_data.Vertices));
  _geometry.SetIndices(_data.Indices);
  return _geometry;
}

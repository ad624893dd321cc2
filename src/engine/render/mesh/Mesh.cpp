/*
 * Collects the triangles of a part and prepares them for drawing. Generators add vertices first,
 * then triangles, which are turned by the normals of their corners. Mesh takes the finished data
 * over and derives its box, radius and convex bodies from it at once, while the GPU buffers and
 * the finer form wait until somebody asks for them.
 */
#include "engine/render/mesh/Mesh.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <tuple>

uint16_t MeshData::AddVertex(Vec3 position, Vec3 normal, Vec2 uv) {
  // The index must fit 16 bits: the 65,536th vertex gets 65,535, and one more throws instead of
  // wrapping to 0.
  if (Vertices.size() > 0xffff) throw std::length_error("A mesh holds at most 65,536 vertices");
  Vertices.push_back({.Position = position, .Normal = normal, .Uv = uv});
  return uint16_t(Vertices.size() - 1);
}

void MeshData::AddTriangle(uint16_t a, uint16_t b, uint16_t c) {
  const Vertex &va = Vertices[a], &vb = Vertices[b], &vc = Vertices[c];
  const Vec3 across = glm::cross(vb.Position - va.Position, vc.Position - va.Position);
  // The squared length is 0 where two corners share a place. Generators count on such triangles
  // being dropped, as they join the double points of hard edges like any others.
  if (glm::dot(across, across) < 1e-16f) return;
  // Axes with z forward are left-handed: seen from outside, the cross product of a triangle in order points inwards.
  if (glm::dot(across, va.Normal + vb.Normal + vc.Normal) > 0) std::swap(b, c);
  Indices.insert(Indices.end(), {a, b, c});
}

void MeshData::AddQuad(uint16_t a, uint16_t b, uint16_t c, uint16_t d) {
  AddTriangle(a, b, c);
  AddTriangle(a, c, d);
}

Mesh::Mesh(MeshData data) : _data(std::move(data)) {
  for (const MeshData::Vertex& vertex : _data.Vertices) _box.Add(vertex.Position);
  // A second pass, because the centre is known only when the box is complete.
  for (const MeshData::Vertex& vertex : _data.Vertices)
    _radius = std::max(_radius, Distance(vertex.Position, _box.Center()));
  FindBodies();
}

Mesh& Mesh::Finer() {
  // The maker is cleared before it runs, so it is called once, even if it returns null.
  if (!_finer && _makeFiner) _finer = std::exchange(_makeFiner, nullptr)();
  return _finer ? *_finer : *this;
}

/// Vertices that meet in a point are one corner, cut where any of them is.
void Mesh::FindBodies() {
  const Vec3 half = _box.Extents();
  if (std::min({half.x, half.y, half.z}) <= 0) return;
  if (_data.Bodies.empty()) {
    auto& whole = _data.Bodies.emplace_back();
    for (size_t vertex = 0; vertex < _data.Vertices.size(); ++vertex) whole.push_back({uint16_t(vertex)});
  }
  const auto place = [](const Corner& corner) {
    // Places are compared on a grid of 1/4096: 0.5 and 0.50005 both round to 2048.
    const auto round = [](float x) { return std::lround(x * 4096); };
    return std::tuple(round(corner.Position.x), round(corner.Position.y), round(corner.Position.z));
  };
  for (const auto& body : _data.Bodies) {
    std::vector<Corner>& corners = _bodies.emplace_back();
    for (const auto [vertex, isCut] : body) corners.push_back({_data.Vertices[vertex].Position, isCut});
    // Cut corners sort first within a place and unique keeps the first, so the cut survives the
    // merging.
    std::ranges::sort(corners, {}, [&](const Corner& corner) { return std::pair(place(corner), !corner.IsCut); });
    const auto same = std::ranges::unique(corners, {}, place);
    corners.erase(same.begin(), same.end());
  }
}

Geometry& Mesh::OnGpu() {
  if (_geometry.IsValid() || !Gpu::IsOpen()) return _geometry;
  static const VertexField vertex[] = {{0, 3, offsetof(MeshData::Vertex, Position)},
                                       {1, 3, offsetof(MeshData::Vertex, Normal)},
                                       {2, 2, offsetof(MeshData::Vertex, Uv)}};
  // Attribute 6 reads four values from Light on and 7 reads four from RimEdge on, so those fields
  // of MeshInstance must keep their order and stay adjacent.
  static const VertexField instance[] = {{3, 4, offsetof(MeshInstance, Rows)},
                                         {4, 4, offsetof(MeshInstance, Rows) + 16},
                                         {5, 4, offsetof(MeshInstance, Rows) + 32},
                                         {6, 4, offsetof(MeshInstance, Light), VertexField::Kind::Bits},
                                         {7, 4, offsetof(MeshInstance, RimEdge)}};
  _geometry = Geometry(sizeof(MeshData::Vertex), vertex, sizeof(MeshInstance), instance);
  _geometry.SetVertices(std::span<const MeshData::Vertex>(_data.Vertices));
  _geometry.SetIndices(_data.Indices);
  return _geometry;
}

#include "engine/render/mesh/MeshShape.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include <algorithm>
#include <map>

namespace {

/// A torn or inside-out surface shows as a hole or as a missing outline.
TEST(MeshShape, BodiesAreClosedAndFaceOutwards) {
  for (const auto& member : MembersOf(MeshKind{}).All()) {
    const auto kind = MeshKind(member.Value);
    if (kind >= MeshKind::Plane) continue;  // flat ones
    for (const MeshShape& shape :
         {MeshShape{.Kind = kind},
          MeshShape{
              .Kind = kind, .Size = {0.3f, 1.2f, 0.4f}, .Round = 0.05f, .Taper = 0.3f, .Bend = 0.2f, .Arc = 150}}) {
      SCOPED_TRACE(member.Name + " of width " + std::to_string(shape.Size.x));
      const Ref<Mesh> mesh = MeshOf(shape).Form;
      const MeshData& data = mesh->Data();

      std::map<std::pair<int, int>, int> edges;
      float volume = 0;
      for (size_t i = mesh->SurfaceIndices(); i < data.Indices.size(); i += 3) {
        const uint16_t* corner = &data.Indices[i];
        for (int k = 0; k < 3; ++k) {
          const int a = corner[k], b = corner[(k + 1) % 3];
          edges[{std::min(a, b), std::max(a, b)}] += a < b ? 1 : -1;
        }
        const Vec3 a = data.Vertices[corner[0]].Position, b = data.Vertices[corner[1]].Position;
        volume += glm::dot(glm::cross(a, b), data.Vertices[corner[2]].Position) / 6;
      }
      EXPECT_EQ(std::ranges::count_if(edges, [](auto& edge) { return edge.second != 0; }), 0);
      // The shell lies inside out, and seen with z forward, the sign is that of a body.
      EXPECT_GT(volume, 0.1f * (shape.Kind == MeshKind::Ring ? 0.05f : 1) * shape.Size.x * shape.Size.y * shape.Size.z);
    }
  }
}

TEST(MeshShape, EqualPartsShareAMeshAndBallsOfAllSizesDo) {
  EXPECT_EQ(MeshOf({.Size = {1, 1, 1}}).Form, MeshOf({.Size = {1, 0.8f, 1}}).Form);
  EXPECT_EQ(MeshOf({.Kind = MeshKind::Box}).Form, MeshOf({.Kind = MeshKind::Box}).Form);
  EXPECT_NE(MeshOf({.Kind = MeshKind::Box}).Form, MeshOf({.Kind = MeshKind::Box, .Taper = 0.1f}).Form);
}

}  // namespace

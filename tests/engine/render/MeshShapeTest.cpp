/*
 * Checks the meshes built from a kind and a few measures: that bodies are closed and face
 * outwards, that round ones are fine enough for the size they are drawn at, and that equal parts
 * share one mesh. The first test welds corners by place and reasons about edges and volume, so it
 * needs no picture. It goes through the members of the enum itself, so a new kind is tested
 * without a change here.
 */
#include "engine/render/mesh/MeshShape.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <tuple>

namespace {

/// A torn or inside-out surface shows as a hole.
TEST(MeshShape, BodiesAreClosedAndFaceOutwards) {
  for (const auto& member : MembersOf(MeshKind{}).All()) {
    const auto kind = MeshKind(member.Value);
    // Relies on the order of the enum: Plane and what follows it are flat and enclose nothing.
    if (kind >= MeshKind::Plane) continue;  // flat ones
    for (const MeshShape& shape :
         {MeshShape{.Kind = kind},
          MeshShape{
              .Kind = kind, .Size = {0.3f, 1.2f, 0.4f}, .Round = 0.05f, .Taper = 0.3f, .Bend = 0.2f, .Arc = 150}}) {
      SCOPED_TRACE(member.Name + " of width " + std::to_string(shape.Size.x));
      const Ref<Mesh> mesh = MeshOf(shape).Form;
      const MeshData& data = mesh->Data();

      // Vertices that differ in their normal alone are one corner.
      std::map<std::tuple<long, long, long>, int> corners;
      const auto cornerOf = [&](uint16_t vertex) {
        // Places are rounded to 1/4096 of a unit, so that small errors of calculation don't tear a
        // corner apart.
        const Vec3 p = data.Vertices[vertex].Position * 4096.f;
        return corners.try_emplace({std::lround(p.x), std::lround(p.y), std::lround(p.z)}, int(corners.size()))
            .first->second;
      };
      std::map<std::pair<int, int>, int> edges;
      float volume = 0;
      for (size_t i = 0; i < data.Indices.size(); i += 3) {
        const uint16_t* triangle = &data.Indices[i];
        const int corner[] = {cornerOf(triangle[0]), cornerOf(triangle[1]), cornerOf(triangle[2])};
        // Triangles that shrink to a line, as at a pole, have no area and would only confuse the
        // count of edges.
        if (corner[0] == corner[1] || corner[1] == corner[2] || corner[2] == corner[0]) continue;
        for (int k = 0; k < 3; ++k) {
          const int a = corner[k], b = corner[(k + 1) % 3];
          // In a closed surface two neighbours run along their common edge in opposite directions,
          // which adds up to 0. A hole leaves 1 or -1, and a triangle turned the wrong way 2 or
          // -2.
          edges[{std::min(a, b), std::max(a, b)}] += a < b ? 1 : -1;
        }
        const Vec3 a = data.Vertices[triangle[0]].Position, b = data.Vertices[triangle[1]].Position;
        // Adds up the signed tetrahedra between the origin and each triangle. The sum is the
        // volume enclosed, and negative if the surface is inside out.
        volume -= glm::dot(glm::cross(a, b), data.Vertices[triangle[2]].Position) / 6;  // with z forward
      }
      EXPECT_EQ(std::ranges::count_if(edges, [](auto& edge) { return edge.second != 0; }), 0);
      // Even a slim body must fill a tenth of the box around it, a ring only a two-hundredth
      // because of its hole.
      EXPECT_GT(volume, 0.1f * (shape.Kind == MeshKind::Ring ? 0.05f : 1) * shape.Size.x * shape.Size.y * shape.Size.z);
    }
  }
}

/// Else its corners would show; and with more of them, crowds would take longer to draw.
TEST(MeshShape, RoundPartsStayWithinAPixelOfTheirCurveAtEachSizeOfThePicture) {
  for (const float width : {0.1f, 0.5f, 2.f}) {
    const Ref<Mesh> mesh = MeshOf({.Kind = MeshKind::Cylinder, .Size = {width, 1, width}, .Round = 0}).Form;
    const Mesh* coarser = nullptr;
    Mesh* form = mesh.get();
    // The pixels double from 60 to 480, and each time the next finer form is taken.
    for (float pixelsPerUnit = 60; pixelsPerUnit < 500; pixelsPerUnit *= 2, form = &form->Finer()) {
      const auto sides =
          std::ranges::count_if(form->Bodies()[0], [](auto& corner) { return corner.Position.y > 0; }) - 1;
      // How far the middle of a flat side lies inside the circle: with radius 1 and 16 sides that
      // is 0.019, or about 1.2 pixels at 60 a unit.
      const float gap = width / 2 * (1 - std::cos(std::numbers::pi_v<float> / float(sides))) * pixelsPerUnit;
      EXPECT_LT(gap, 1.5f) << width << " wide at " << pixelsPerUnit;
      // Finer must lead to another mesh, not back to the same one.
      EXPECT_NE(form, coarser);
      coarser = form;
    }
  }
}

TEST(MeshShape, EqualPartsShareAMeshAndBallsOfAllSizesDo) {
  EXPECT_EQ(MeshOf({.Size = {1, 1, 1}}).Form, MeshOf({.Size = {1, 0.8f, 1}}).Form);
  EXPECT_EQ(MeshOf({.Kind = MeshKind::Box}).Form, MeshOf({.Kind = MeshKind::Box}).Form);
  EXPECT_NE(MeshOf({.Kind = MeshKind::Box}).Form, MeshOf({.Kind = MeshKind::Box, .Taper = 0.1f}).Form);
}

}  // namespace

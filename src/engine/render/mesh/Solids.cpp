/*
 * Builds closed bodies from outlines, tubes and lists of faces. Lathe, Extrude and Tube lay rings
 * of vertices one after another, join neighbouring rings with triangles and close the ends. They
 * leave the order of a triangle's corners to MeshData, which goes by the normals, so the normals
 * have to point outwards. Where a form is hollow, they also list the convex bodies it consists of;
 * without such a list, Mesh takes the whole as one body.
 */
#include "engine/render/mesh/Solids.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>
#include <utility>

namespace {

/// Vertices that follow each other around the body; at a pole there is only one.
struct Ring {
  uint16_t First = 0;
  int Count = 0;
  // Wraps at the seam: with First 10 and Count 4, At(4) is 10 again.
  uint16_t At(int i) const { return uint16_t(First + i % Count); }
};

void Join(MeshData& mesh, Ring a, Ring b, int segments) {
  for (int i = 0; i < segments; ++i) {
    // At a pole both indices would be the same vertex, so the triangle with an edge on that ring
    // is left out. Otherwise a ring must have as many vertices as there are segments.
    if (a.Count > 1) mesh.AddTriangle(a.At(i), a.At(i + 1), b.At(i));
    if (b.Count > 1) mesh.AddTriangle(a.At(i + 1), b.At(i + 1), b.At(i));
  }
}

// The fan uses the ring's own vertices and their normals, so the shading runs on from the side
// into the end. The whole ring must be visible from the centre.
uint16_t Cap(MeshData& mesh, Ring ring, Vec3 center, Vec3 normal) {
  const uint16_t middle = mesh.AddVertex(center, normal);
  for (int i = 0; i < ring.Count; ++i) mesh.AddTriangle(ring.At(i), ring.At(i + 1), middle);
  return middle;
}

/// Closes an end that is flat and convex: it needs no vertex in its middle.
void CapFlat(MeshData& mesh, Ring ring) {
  for (int i = 1; i + 1 < ring.Count; ++i) mesh.AddTriangle(ring.At(0), ring.At(i), ring.At(i + 1));
}

/// Where a line turns away from the body, one point for each such corner: there the body parts into convex ones.
std::vector<int> FindHollows(const std::vector<OutlinePoint>& line, bool closed) {
  std::vector<int> hollows;
  const int count = int(line.size());
  int begin = -1;
  for (int i = 0; i + 1 < count + closed; ++i) {
    const Vec2 here = line[size_t(i)].Normal, next = line[size_t((i + 1) % count)].Normal;
    // A normal that turns clockwise marks a hollow. Turns below about half a degree don't count,
    // so that rounding errors on straight stretches make no cuts.
    if (here.x * next.y - here.y * next.x < -0.01f) {
      if (begin < 0) begin = i;
    } else if (begin >= 0) {
      // The middle of the run that ended here, so that a rounded hollow is cut once: begin 4 and i
      // 6 give 5.
      hollows.push_back((std::exchange(begin, -1) + i + 1) / 2);
    }
  }
  return hollows;
}

using Body = std::vector<MeshData::BodyVertex>;

void AddTo(Body& body, Ring ring, bool isCut) {
  for (int i = 0; i < ring.Count; ++i) body.push_back({ring.At(i), isCut});
}

}  // namespace

MeshData Lathe(const std::vector<OutlinePoint>& line, int segments) {
  MeshData mesh;
  std::vector<Ring> rings;
  for (size_t row = 0; row < line.size(); ++row) {
    const auto [position, normal] = line[row];
    const bool isPole = std::abs(position.x) < 1e-5f;
    const Ring ring{uint16_t(mesh.Vertices.size()), isPole ? 1 : segments};
    for (int i = 0; i < ring.Count; ++i) {
      const float angle = glm::radians(360.f * float(i) / float(segments));
      const float x = std::cos(angle), z = std::sin(angle);
      // All directions around the axis meet in a pole, so its normal can only point straight up or
      // down.
      const Vec3 away = isPole ? Vec3(0, normal.y < 0 ? -1 : 1, 0) : Vec3(normal.x * x, normal.y, normal.x * z);
      mesh.AddVertex({position.x * x, position.y, position.x * z}, away);
    }
    if (row > 0) {
      // Between the axis and a ring at the same height the end is flat: a fan across the ring
      // closes it, and the pole's vertex goes unused by the triangles.
      const bool isFlat = std::abs(position.y - line[row - 1].Position.y) < 1e-5f;
      if (isFlat && isPole) {
        CapFlat(mesh, rings.back());
      } else if (isFlat && rings.back().Count == 1) {
        CapFlat(mesh, ring);
      } else {
        Join(mesh, rings.back(), ring, segments);
      }
    }
    rings.push_back(ring);
  }
  std::vector<int> hollows = FindHollows(line, false);
  if (hollows.empty()) return mesh;
  // The last row ends the last body. Neighbours share the row between them, cut in both: 10 rows
  // with a hollow at 4 give 0 to 4 and 4 to 9, where rows 0 and 9 are not cut.
  hollows.push_back(int(line.size()) - 1);
  for (int from = 0; const int to : hollows) {
    Body& body = mesh.Bodies.emplace_back();
    for (int row = from; row <= to; ++row)
      AddTo(body, rings[size_t(row)], (row == from && from > 0) || (row == to && to != hollows.back()));
    from = to;
  }
  return mesh;
}

MeshData Extrude(const std::vector<OutlinePoint>& outline, float depth, float bevel, int bevelSteps) {
  MeshData mesh;
  const int count = int(outline.size());
  const float half = depth / 2;
  // A larger bevel would push the rings of the back past those of the front.
  bevel = std::min(bevel, half);

  std::vector<Ring> rings;
  const auto addRing = [&](float side, float degrees) {
    const float away = std::cos(glm::radians(degrees)), up = std::sin(glm::radians(degrees));
    rings.push_back({uint16_t(mesh.Vertices.size()), count});
    for (const OutlinePoint& point : outline) {
      // At 90 degrees the ring lies on the flat end, drawn in by the bevel; at 0 it is the full
      // outline, a bevel's length before the end.
      const Vec2 place = point.Position - point.Normal * (bevel * (1 - away));
      mesh.AddVertex({place, side * (half - bevel * (1 - up))}, {point.Normal * away, side * up});
    }
  };
  /// An end that no bevel leads to. Points in one place share a vertex.
  const auto addEnd = [&](float side) {
    Ring ring{uint16_t(mesh.Vertices.size())};
    for (size_t i = 0; i < outline.size(); ++i) {
      // A hard corner has two points in one place, so a square of eight points gets four vertices
      // here. The first is compared with the last.
      if (outline[i].Position == outline[i > 0 ? i - 1 : outline.size() - 1].Position) continue;
      mesh.AddVertex({outline[i].Position, side * half}, {0, 0, side});
      ++ring.Count;
    }
    return ring;
  };
  const bool isSharp = bevel < 1e-4f;
  if (isSharp) bevelSteps = 0;
  // The rings run from the back end to the front one, so that joining neighbours makes the sides:
  // two steps give 90, 45, 0 and then 0, 45, 90. A sharp edge avoids dividing by its 0 steps.
  for (int i = 0; i <= bevelSteps; ++i) addRing(-1, isSharp ? 0 : 90 - 90.f * float(i) / float(bevelSteps));
  for (int i = 0; i <= bevelSteps; ++i) addRing(1, isSharp ? 0 : 90.f * float(i) / float(bevelSteps));
  for (size_t i = 1; i < rings.size(); ++i) Join(mesh, rings[i - 1], rings[i], count);
  const Ring back = isSharp ? addEnd(-1) : rings.front(), front = isSharp ? addEnd(1) : rings.back();

  const std::vector<int> hollows = FindHollows(outline, true);
  if (isSharp && hollows.empty()) {
    CapFlat(mesh, back);
    CapFlat(mesh, front);
    return mesh;
  }
  // Both fans start on the axis through the origin, so the outline must be visible from there. The
  // middles then belong to all bodies, as cuts.
  const uint16_t backMiddle = Cap(mesh, back, {0, 0, -half}, {0, 0, -1});
  const uint16_t frontMiddle = Cap(mesh, front, {0, 0, half}, {0, 0, 1});
  for (size_t i = 0; i < hollows.size(); ++i) {
    // The last body runs on over the seam: hollows 2 and 6 of 8 points give 2 to 6 and 6 to 10,
    // where At brings 10 back to 2.
    const int from = hollows[i], to = i + 1 < hollows.size() ? hollows[i + 1] : hollows[0] + count;
    Body& body = mesh.Bodies.emplace_back(Body{{backMiddle, true}, {frontMiddle, true}});
    for (const Ring& ring : rings)
      for (int at = from; at <= to; ++at) body.push_back({ring.At(at), at == from || at == to});
  }
  return mesh;
}

MeshData Tube(Vec2 radius, float tube, float degrees, int segments, int sides) {
  MeshData mesh;
  const bool closed = degrees >= 360;
  std::vector<Ring> rings;
  // An open tube has one ring more than segments; a closed one joins its last ring to the first
  // instead.
  for (int i = 0; i < segments + (closed ? 0 : 1); ++i) {
    const float along = glm::radians(degrees * float(i) / float(segments));
    const Vec3 out(std::cos(along), std::sin(along), 0);
    rings.push_back({uint16_t(mesh.Vertices.size()), sides});
    for (int k = 0; k < sides; ++k) {
      const float around = glm::radians(360.f * float(k) / float(sides));
      const Vec3 normal = out * std::cos(around) + Vec3(0, 0, std::sin(around));
      mesh.AddVertex(out * Vec3(radius, 0) + normal * tube, normal);
    }
  }
  for (size_t i = 1; i < rings.size(); ++i) Join(mesh, rings[i - 1], rings[i], sides);
  if (closed) Join(mesh, rings.back(), rings.front(), sides);
  for (size_t i = closed ? 0 : 1; i < rings.size(); ++i) {
    Body& body = mesh.Bodies.emplace_back();
    // Each piece between two rings is a body, cut where the tube goes on; the two ends of an open
    // tube are not.
    AddTo(body, rings[i > 0 ? i - 1 : rings.size() - 1], closed || i > 1);
    AddTo(body, rings[i], closed || i + 1 < rings.size());
  }
  if (closed) return mesh;
  const float end = glm::radians(degrees);
  const Vec3 back(0, -1, 0), on(-std::sin(end), std::cos(end), 0);
  // The middles lie a tube's radius beyond the ends, which makes blunt tips. They point against
  // the way at the start and along it at the end: both down for 180 degrees. The bodies leave them
  // out.
  Cap(mesh, rings.front(), Vec3(radius.x, 0, 0) + back * tube, back);
  Cap(mesh, rings.back(), Vec3(radius * Vec2(std::cos(end), std::sin(end)), 0) + on * tube, on);
  return mesh;
}

MeshData Faceted(std::span<const Vec3> corners, std::span<const std::vector<int>> faces) {
  MeshData mesh;
  for (const std::vector<int>& face : faces) {
    const Vec3 a = corners[size_t(face[0])], b = corners[size_t(face[1])], c = corners[size_t(face[2])];
    Vec3 normal = Normalize(glm::cross(b - a, c - a));
    // The sum points from the origin towards the face, so the origin must lie inside the body. The
    // first three corners give the normal and mustn't be in one line.
    if (glm::dot(normal, a + b + c) < 0) normal = -normal;
    const auto first = uint16_t(mesh.Vertices.size());
    // Faces share no vertices, so that each keeps its flat normal up to the edge.
    for (int corner : face) mesh.AddVertex(corners[size_t(corner)], normal);
    for (uint16_t i = 2; i < face.size(); ++i) mesh.AddTriangle(first, uint16_t(first + i - 1), uint16_t(first + i));
  }
  return mesh;
}

/*
 * Makes lines in the plane, with normals, for solids to be turned or extruded from. RoundedOutline
 * walks the corners and lets AddCorner replace each inner one by an arc, while the ends of an open
 * line stay single points. ArcOutline samples an ellipse at even steps of its angle.
 */
#include "engine/render/mesh/Outline.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

namespace {

/// Away from a body that lies to the left.
Vec2 RightOf(Vec2 direction) { return {direction.y, -direction.x}; }

Vec2 Turn(Vec2 v, float radians) {
  const float c = std::cos(radians), s = std::sin(radians);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}

void AddCorner(std::vector<OutlinePoint>& out, Vec2 before, const OutlineCorner& corner, Vec2 after, int steps) {
  const Vec2 in = Normalize(corner.Position - before), on = Normalize(after - corner.Position);
  const float angle = std::atan2(in.x * on.y - in.y * on.x, glm::dot(in, on));
  if (std::abs(angle) < 1e-3f) {
    out.push_back({corner.Position, RightOf(in)});
    return;
  }
  const float tangent = std::tan(std::abs(angle) / 2);
  // An arc may use up half of the shorter edge beside it, so that the arcs at both ends of an edge
  // can't overlap. At a right angle tangent is 1: Round 0.8 between edges of length 1 becomes 0.5.
  const float room = std::min(Distance(Vec3(before, 0), Vec3(corner.Position, 0)),
                              Distance(Vec3(after, 0), Vec3(corner.Position, 0))) *
                     0.5f;
  const float radius = std::min(corner.Round, room / tangent);
  // More steps would only repeat the place; one still gives both edges their own normal.
  if (radius < 1e-4f) steps = 1;

  const float side = angle > 0 ? 1.f : -1.f;  // where the body is hollow, the arc's centre lies outside
  const Vec2 center = corner.Position - in * (radius * tangent) - RightOf(in) * (radius * side);
  for (int i = 0; i <= steps; ++i) {
    const Vec2 normal = Turn(RightOf(in), angle * float(i) / float(steps));
    out.push_back({center + normal * (radius * side), normal});
  }
}

}  // namespace

std::vector<OutlinePoint> RoundedOutline(const std::vector<OutlineCorner>& corners, bool closed, int stepsPerCorner) {
  std::vector<OutlinePoint> out;
  const size_t count = corners.size();
  for (size_t i = 0; i < count; ++i) {
    if (!closed && i == 0) {
      // Takes the direction from corners[1], so an open line needs at least two corners. Round is
      // ignored at its ends.
      out.push_back({corners[0].Position, RightOf(Normalize(corners[1].Position - corners[0].Position))});
    } else if (!closed && i == count - 1) {
      out.push_back({corners[i].Position, RightOf(Normalize(corners[i].Position - corners[i - 1].Position))});
    } else {
      AddCorner(out, corners[(i + count - 1) % count].Position, corners[i], corners[(i + 1) % count].Position,
                stepsPerCorner);
    }
  }
  return out;
}

std::vector<OutlinePoint> ArcOutline(Vec2 radius, float fromDegrees, float toDegrees, int steps) {
  std::vector<OutlinePoint> out;
  for (int i = 0; i <= steps; ++i) {
    const float angle = glm::radians(fromDegrees + (toDegrees - fromDegrees) * float(i) / float(steps));
    const Vec2 unit(std::cos(angle), std::sin(angle));
    // Dividing by the radii keeps the normal square to an ellipse: radius (0.5, 1) at 45 degrees
    // gives about (0.89, 0.45).
    out.push_back({unit * radius, Normalize(unit / radius)});
  }
  return out;
}

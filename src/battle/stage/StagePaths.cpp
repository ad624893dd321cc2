/*
 * Finds the play field in two scans: the first opens what no collider blocks, so that a walk from
 * the start can collect what is reachable, and the second closes the rest.
 */
#include "battle/stage/StagePaths.h"

#include <set>
#include <utility>

#include "engine/physics/Physics.h"

void StagePaths::Scan(PathGrid& grid, Vec3 start) {
  constexpr Vec3 waist{0, 0.5f, 0};
  constexpr int anyCost = INT32_MAX / 2;
  const uint32_t blocking = Layers::Mask({"Wall", "Obstacle", "Unwalkable"});
  auto isFree = [&](const PathNode& node, float radius) {
    return !Physics::CheckSphere(node.Position + waist, radius, blocking);
  };

  grid.Scan([&](PathNode& node, float radius) { node.Walkable = isFree(node, radius); });
  std::set<std::pair<float, float>> field;
  for (const PathNode* node : grid.Graphs().front().Reachable(start, anyCost)) {
    field.emplace(node->Position.x, node->Position.z);
  }

  grid.Scan([&](PathNode& node, float radius) {
    const bool isField = field.contains({node.Position.x, node.Position.z});
    // The tag ignores the radius: a field node too tight for this graph keeps it, yet is closed.
    node.Tag = isField ? FieldTag : 0;
    node.Walkable = isField && isFree(node, radius);
  });
}

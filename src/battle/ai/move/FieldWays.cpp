/*
 * Finds places and ways on the battlefield for moving characters. Spots and paths come from the
 * active path grid, and without one they come back empty instead of failing. Walls are found by
 * raycast, not from the grid.
 */
#include "battle/ai/move/FieldWays.h"

#include "base/motion/SimpleSmoothPathModifier.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "engine/core/Random.h"
#include "engine/path/PathGraph.h"
#include "engine/path/PathGrid.h"
#include "engine/path/PathInterpolator.h"
#include "engine/physics/Physics.h"
#include "master/define/StageEnums.h"

std::optional<Vec3> FieldWays::PickFarSpot(Vec3 start, int32_t searchArea, Vec3 character, bool atLeastOne) {
  auto grid = PathGrid::Active();
  if (!grid) return {};
  const auto nodes = grid->Graphs().front().Reachable(start, searchArea);
  // The draw is among the farther half, rounded down: 7 nodes leave 3, and a single node leaves
  // none unless `atLeastOne` raises that to 1.
  const auto taken = std::max(int32_t(nodes.size()) / 2, int32_t(atLeastOne && !nodes.empty()));
  if (taken == 0) return {};

  // Farthest first, equals in the order of the search; only the drawn rank needs to be in its place.
  std::vector<std::pair<int32_t, size_t>> ranks;
  ranks.reserve(nodes.size());
  for (auto node : nodes) {
    // Rounding to thousandths makes near-equal distances tie: 2.5001 and 2.5004 both become -2500,
    // and the index decides.
    ranks.emplace_back(-RoundEven(glm::length(Vec2(node->Position - character)) * 1000), ranks.size());
  }
  auto drawn = ranks.begin() + Random::Shared().Range(0, taken);
  std::ranges::nth_element(ranks, drawn);
  return nodes[drawn->second]->Position;
}

Task<List<Vec3>> FieldWays::FindAsync(Vec3 from, Vec3 to, E_PathGraphType graph) {
  auto grid = PathGrid::Active();
  if (!grid) co_return List<Vec3>();
  co_return co_await grid->FindPathAsync(OnGround(from), OnGround(to), ToText(graph));
}

void FieldWays::Follow(PathInterpolator& walker, const List<Vec3>& way, Vec3 position) {
  walker.SetPath(SimpleSmoothPathModifier{.maxSegmentLength = 0.5f}.SmoothSimple(way.Items()));
  // Has to come after SetPath, since the closest point is sought on the new way; the walker then
  // goes on from `position`, not from the way's start.
  walker.MoveToClosest(position);
}

std::optional<Vec3> FieldWays::WallAlong(Vec3 position, Vec3 direction, float length) {
  // Cast from half a unit up, so the hit is put back on the ground below.
  auto hit = Physics::Raycast(position + Up * 0.5f, direction, length,
                              1u << BattleManager::Instance()->Util()->LayerIndexWall);
  return hit ? std::optional(OnGround(hit->Point)) : std::nullopt;
}

float FieldWays::AngleBetween(Vec3 a, Vec3 b) {
  const float lengths = glm::length(a) * glm::length(b);
  // Rounding can push the quotient just past 1, where acos gives NaN. A zero vector counts as
  // angle 0, so as already aligned.
  return lengths < 1e-15f ? 0 : glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)));
}

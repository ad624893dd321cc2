/*
 * Turns a wished-for point into one where a body can stand. The path grid answers what is
 * walkable, and physics spheres tell what is in the way. The sphere search starts from the grid's
 * answer, and the helpers for circles and stage shares build on these two. Bounds and corners come
 * from the running battle's stage.
 */
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StageBackgroundManager.h"
#include "battle/stage/StageManager.h"
#include "engine/path/PathGrid.h"
#include "engine/physics/Physics.h"

namespace {
constexpr uint32_t standingTags = 1 << 1;
constexpr int32_t deepestSearch = 10;

auto& StageGround() { return *BattleManager::Instance()->Stage()->BackgroundManager(); }
}  // namespace

Vec3 BattleUtil::GetNearestPosition(Vec3 position) const {
  auto grid = PathGrid::Active();
  // Without an active grid the answer is the origin, not the position asked for.
  if (!grid) return Vec3(0);
  const PathGraph& graph = grid->Graphs().front();
  if (StageGround().WorldBound().Contains(position)) {
    // A walkable nearest node keeps the exact position; only the fallback below moves it to the
    // place the graph gives.
    if (auto spot = graph.Nearest(position); spot && spot.Node->Walkable) return position;
  }
  return graph.NearestWalkable(position, standingTags).Position;
}

Vec3 BattleUtil::GetNearestPositionWithCheckSphere(Vec3 position, float radius, int32_t depth) const {
  return GetNearestPositionWithCheckSphere(position, LayerMaskFieldObjectWithUnwalkable | LayerMaskEnemy, radius,
                                           depth);
}

Vec3 BattleUtil::GetNearestPositionWithCheckSphere(Vec3 position, uint32_t layerMask, float radius,
                                                   int32_t depth) const {
  // The sphere's centre is raised by 0.5, so a smaller radius does not reach down to the height of
  // the point itself.
  auto isFree = [&](Vec3 point) { return !Physics::CheckSphere(point + Vec3(0, 0.5f, 0), radius, layerMask); };
  Vec3 start = GetNearestPosition(position);
  if (isFree(start)) return start;

  // Four lines are walked side by side, so that the first free point is the nearest.
  Bounds field = StageGround().WorldBound();
  std::array<std::optional<Vec3>, 4> lines{Vec3(0, 0, 1), Vec3(0, 0, -1), Vec3(-1, 0, 0), Vec3(1, 0, 0)};
  // A depth of 0 allows 11 steps of one unit, a depth of 10 allows one, and a higher depth none.
  for (int32_t step = 1; depth <= deepestSearch; ++step, ++depth) {
    for (auto& line : lines) {
      if (!line) continue;
      Vec3 point = start + *line * float(step);
      if (!field.Contains(point)) {
        line.reset();
      } else if (isFree(point)) {
        return point;
      }
    }
  }
  // Nothing free was found, so the caller gets the starting point although it is blocked.
  return start;
}

List<Vec3> BattleUtil::GetCirclePosition(Vec3 center, int32_t count, float radius) const {
  if (count == 0) return nullptr;
  List<Vec3> places;
  for (int32_t i = 0; i < count; ++i) {
    // With a count of 4 the angles are 0, 90, 180 and 270 degrees.
    Vec3 place = center + Rotate(AngleAxis(360.0f / float(count) * float(i), Up), Forward * radius);
    places.Add(GetNearestPositionWithCheckSphere(place, LayerMaskFieldObjectWithUnwalkable, 0.3f, 0));
  }
  return places;
}

Vec3 BattleUtil::NormalizePositionToWorldPosition(Vec2 normalized, bool checkWalkable) const {
  Vec3 farLeft = StageGround().WorldCorner()[0], nearRight = StageGround().WorldCorner()[3];
  Vec3 position(Lerp(farLeft.x, nearRight.x, normalized.x), 0, Lerp(nearRight.z, farLeft.z, normalized.y));
  return checkWalkable ? GetNearestPosition(position) : position;
}

bool BattleUtil::GetRayCastReflectVector(Vec3 position, Vec3 direction, uint32_t layerMask, Vec3& result) {
  // The ray starts one length of the direction behind the position, so that a surface right at the
  // position is still met.
  auto hit = Physics::Raycast(position - direction, Normalize(direction), 10, layerMask);
  bool bounces = hit && Distance(hit->Point, position) < 5;
  // Direction (0.6, 0, 0.8) on a normal of (0, 0, -1) has a dot product of -0.8 and becomes (0.6,
  // 0, -0.8).
  result = bounces ? direction - 2 * glm::dot(direction, hit->Normal) * hit->Normal : -direction;
  return bounces;
}

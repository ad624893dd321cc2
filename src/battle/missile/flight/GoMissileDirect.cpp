/*
 * Chooses the point of a strike and then either stands on it or falls towards it. `OnShootStart`
 * has to run first: it settles the point and whether there is a fall, and `ShootInternal` and
 * `Fly` rely on both. Without a fall `Fly` does nothing, so the end must come from elsewhere.
 */
#include "battle/missile/flight/GoMissileDirect.h"

#include <algorithm>

#include "battle/missile/MissileManager.h"
#include "engine/core/Random.h"
#include "engine/core/Vector.h"
#include "master/attack/MissileMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_MissileLogicType.h"

namespace {
/// It comes in from the far side, at 45 degrees.
constexpr Vec3 FallStart{0, 15, 15}, FallDirection{0, -0.70710677f, -0.70710677f};
constexpr int32_t TriesForAPoint = 11;
}  // namespace

void GoMissileDirect::OnShootStart() {
  Node& node = GetNode();
  const MissileMaster& row = Row();
  Vec3 point = Data()->MissileType() == E_MissileLogicType::DirectTarget && _targetPos ? *_targetPos : node.Position();
  if (Data()->SpawnPositionType() == E_MissileSpawnPosition::Bottom) point.y = 0;
  if (Data()->SpawnPositionType() == E_MissileSpawnPosition::Top) point.y = 1;

  // Distances are in hundredths: 300 to 500 in the row means 3 to 5 units.
  if (row.UseAbsDistance == 1) {
    point = row.DistanceDivision == 1
                ? point + node.Forward() * (DistanceByVolleyPlace() * 0.01f)
                : GetRandomPos(point, float(row.DistanceMin) * 0.01f, float(row.DistanceMax) * 0.01f);
  }
  if (row.UseCustomPosition == 1) {
    point += Rotate(LookRotation(node.Forward()), Vec3(row.CustomPositionX, row.CustomPositionY, row.CustomPositionZ));
  }
  _resultPosition = point;
  // From a point on the ground the fall starts 15 up and 15 back, so that the 45 degrees lead
  // exactly to it.
  _falls = Data()->SpeedStart() > 0;
  node.SetPosition(_falls ? point + FallStart : point);
}

Vec3 GoMissileDirect::GetRandomPos(Vec3 center, float min, float max) const {
  if (min <= 0 && max <= 0) return center;
  const Bounds* stage = Manager()->WorldBounds();
  if (max < min) {
    max = min;
  } else if (stage) {
    // The cap may push `max` below `min`, which is why the draw below sorts the two again.
    max = std::min(max, 2 * std::max(stage->Extents().x, stage->Extents().z));
  }

  Vec3 point = center;
  for (int32_t i = 0; i < TriesForAPoint; ++i) {
    Vec3 direction = Rotate(AngleAxis(Random::Shared().Range(0.0f, 360.0f), Up), GetNode().Forward());
    point = center * Vec3(1, 0, 1) + direction * Random::Shared().Range(std::min(min, max), std::max(min, max));
    if (!stage || stage->Contains(point)) return point;
  }
  // Only reached with a stage, as the first try returns without one.
  return stage->ClosestPoint(point);
}

void GoMissileDirect::ShootInternal() {
  GoMissileBase::ShootInternal();
  if (!_falls) return;
  _currentSpeed = float(Data()->SpeedStart());
  _fallPosition = GetNode().Position();
}

/// However long its last step is, it lands where its way meets the ground.
void GoMissileDirect::Fly(float delta) {
  if (!_falls) return;
  _currentSpeed = Accelerated(_currentSpeed, delta);
  _fallPosition += FallDirection * (delta * _currentSpeed * SpeedFactor);
  const bool hasLanded = _fallPosition.y <= 0;
  // Goes back along the slope: at y -0.5 and z 2 it lands at y 0 and z 2.5.
  if (hasLanded) _fallPosition -= Vec3(0, 1, 1) * _fallPosition.y;
  GetNode().SetPosition(_fallPosition);
  if (hasLanded) EndAfterContacts();
}

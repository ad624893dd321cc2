/*
 * Moves a missile step by step along its facing, which homing or circling may change on the way.
 * `Fly` settles the speed and the facing first, then the step, then the circle, and last checks a
 * long step with rays, because each stage works on the result of the one before. A step cut short
 * at a contact leaves its rest in `_wayLeft` for the next frame, so no way is lost. The log of
 * touched colliders lets the rays pass what this flight is done with.
 */
#include "battle/missile/flight/GoMissileLinear.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "engine/physics/Physics.h"
#include "master/attack/MissileMaster.h"

namespace {
/// Its collider covers any shorter step.
constexpr float CheckDistanceForRaycast = 0.6f;
}  // namespace

void GoMissileLinear::ShootInternal() {
  // Clears what an earlier flight has left; with an old log the rays would pass targets that are
  // new to this flight.
  _collisionLog.clear();
  _curRotateAroundTime = _wayLeft = 0;
  _isRotateAroundByStartPosition = false;
  _circleRadius.reset();
  _accelerates = Row().SpeedAccel != 0;
  _homes = Row().GuideAngle > 0;
  _mayCircle = Row().UseRotateAroundByStartPosition == 1;
  GoMissileBase::ShootInternal();
  // Both are taken after the base has run, so that the first step is measured from where the
  // flight really begins.
  _oldPosition = _startPosition = GetNode().Position();
  _currentSpeed = float(Data()->SpeedStart());
  if (_homes && !_targetTrasform) _targetTrasform = FindTarget();
}

void GoMissileLinear::Fly(float delta) {
  Node& node = GetNode();
  if (_mayCircle && !_isRotateAroundByStartPosition) {
    _curRotateAroundTime += delta;
    _isRotateAroundByStartPosition = _curRotateAroundTime > Row().RotateAroundByStartPositionStartDelay;
  }
  if (_accelerates) _currentSpeed = Accelerated(_currentSpeed, delta);
  if (_homes) Home(delta);

  const float speed = _currentSpeed * SpeedBonus() * SpeedFactor;
  Vec3 position = node.Position() + node.Forward() * (speed * delta + std::exchange(_wayLeft, 0.0f));
  if (_isRotateAroundByStartPosition) position = OnCircle(position, speed);
  // Compares squares, which saves the root: a step of 0.7 gives 0.49, more than 0.36, and is
  // checked.
  if (Vec3 step = position - _oldPosition; glm::dot(step, step) > CheckDistanceForRaycast * CheckDistanceForRaycast) {
    position = StoppedAtFirstContact(position);
  }
  node.SetPosition(_oldPosition = position);
  if (IsOutOfWorldBounds()) DestroyProcess(false);
}

/// A step ahead leads off the circle, the farther the longer it is.
Vec3 GoMissileLinear::OnCircle(Vec3 position, float speed) {
  if (const Node* parent = Row().LinkParentMove == 1 ? Parent() : nullptr) _startPosition = parent->Position();
  const Vec3 outwards = (position - _startPosition) * Vec3(1, 0, 1);
  if (!_circleRadius) {
    const float late = _curRotateAroundTime - Row().RotateAroundByStartPositionStartDelay;
    // Takes off what was flown after the delay ran out, so that the radius doesn't depend on the
    // frame rate. At speed 10 and 0.03 s late, a distance of 5.3 gives 5.
    _circleRadius = glm::length(outwards) - speed * late;
  }
  // At right angles to the radius: outwards along x, it faces along z.
  GetNode().SetForward({-outwards.z, 0, outwards.x});
  return _startPosition * Vec3(1, 0, 1) + Normalize(outwards) * *_circleRadius + Up * position.y;
}

void GoMissileLinear::OnRotation(float degreesASecond, float delta) {
  // On the circle `OnCircle` sets the facing, and a further turn would lead off it.
  if (!_isRotateAroundByStartPosition) GoMissileBase::OnRotation(degreesASecond, delta);
}

// ---- Homing

void GoMissileLinear::Home(float delta) {
  // A target that has gone back to its pool comes out again as somebody else.
  if (!_targetTrasform || !_targetTrasform->IsActive()) _targetTrasform = FindTarget();
  const MissileMaster& row = Row();
  float from = float(row.CustomParam1) * 0.001f;
  // In milliseconds: 2000 ends the homing after 2 s. Without a value it lasts 99 s.
  float until = row.DistanceDivision >= 1 ? float(row.DistanceDivision) * 0.001f : 99;
  if (!_targetTrasform || _elapsedTime < from || _elapsedTime > until) return;

  Node& node = GetNode();
  Vec3 facing = node.Forward(), way = (_targetTrasform->Position() - node.Position()) * Vec3(1, 0, 1);
  if (IsInCone(way, facing)) {
    node.SetForward(RotateTowards(facing, way, delta * row.GuideCurveSpeed));
  } else {
    // A target that has left the cone is given up for the nearest in it, or for none. The facing
    // stays as it is in this frame.
    _targetTrasform = FindTarget();
  }
}

bool GoMissileLinear::IsInCone(Vec3 way, Vec3 facing) const {
  float length = glm::length(way);
  // Right above or below its target it has no direction to compare, and the division would fail.
  if (length < 1e-7f) return true;
  // Rounding can carry the cosine just past 1, where `acos` gives no number.
  float radians = std::acos(std::clamp(glm::dot(way, facing) / length, -1.0f, 1.0f));
  // Counts to either side: 60 makes a cone 120 degrees wide.
  return radians * (180 / std::numbers::pi_v<float>) < float(Row().GuideAngle);
}

Handle<Node> GoMissileLinear::FindTarget() const {
  const Vec3 position = GetNode().Position(), facing = GetNode().Forward();
  GoCharacterBase* best = nullptr;
  float bestSquare = INFINITY;
  for (auto& foe : BattleManager::Instance()->Util()->GetTargetTeamManager(MyTeam())->Characters().Items()) {
    if (!foe) continue;
    Vec3 way = foe->Position() - position;
    float square = glm::dot(way, way);
    // The distance includes height, the cone doesn't. Of two equally near foes the first stays.
    if (square >= bestSquare || !IsInCone(way * Vec3(1, 0, 1), facing) || foe->IsDie() || !foe->IsActive()) continue;
    best = foe.get();
    bestSquare = square;
  }
  return best ? &best->GetNode() : nullptr;
}

// ---- Long steps

/// Feels ahead with its middle and both of its sides.
Vec3 GoMissileLinear::StoppedAtFirstContact(Vec3 position) {
  const Vec3 direction = Normalize(position - _oldPosition);
  const float length = Distance(position, _oldPosition);
  const float radius = CollisionEventHandler()->GetCollider()->WorldBounds().Extents().x;
  const Vec3 side = Normalize(glm::cross(direction, Up)) * radius * 0.9f;
  float way = length;
  // Each ray looks only as far as the shortest way so far. If a step of 2 meets something at 1.2,
  // it ends at 1.3 and 0.7 is left over.
  for (float place : {0.0f, -1.0f, 1.0f}) way = std::min(way, FreeWay(_oldPosition + side * place, direction, way));
  _wayLeft = length - way;
  return _oldPosition + direction * way;
}

/// Up to just inside the first that this flight hasn't touched yet.
float GoMissileLinear::FreeWay(Vec3 from, Vec3 direction, float most) const {
  constexpr float inside = 0.1f;
  const uint32_t layers = BattleManager::Instance()->Util()->GetCollisionLayerByTargetTeam(MyTeam());
  for (float start = 0; start < most;) {
    auto hit = Physics::Raycast(from + direction * start, direction, most - start, layers);
    if (!hit) break;
    // Goes 0.1 past the surface, so that the colliders overlap. For one already touched, the
    // search goes on from there. The sum may exceed `most` a little, which the caller's minimum
    // cuts off.
    start += hit->Distance + inside;
    if (std::ranges::find(_collisionLog, hit->Collider->InstanceId()) == _collisionLog.end()) return start;
  }
  return most;
}

/// A wall that has thrown it back isn't done with: it must hold the next time, too.
void GoMissileLinear::CommonCollisionProcess(Collider& collider) {
  // Taken before the base call, as the comparison below needs the count from before this contact.
  const int32_t id = collider.InstanceId(), obstacles = ObstacleCollisionCount();
  GoMissileBase::CommonCollisionProcess(collider);
  if (!IsOnField() || ObstacleCollisionCount() != obstacles) return;
  if (std::ranges::find(_collisionLog, id) == _collisionLog.end()) _collisionLog.push_back(id);
}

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
  _collisionLog.clear();
  _curRotateAroundTime = 0;
  _isRotateAroundByStartPosition = false;
  _circleRadius.reset();
  _accelerates = Row().SpeedAccel != 0;
  _homes = Row().GuideAngle > 0;
  _mayCircle = Row().UseRotateAroundByStartPosition == 1;
  GoMissileBase::ShootInternal();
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

  Vec3 position = node.Position() + node.Forward() * (_currentSpeed * SpeedBonus() * SpeedFactor * delta);
  if (_isRotateAroundByStartPosition) position = OnCircle(position);
  if (Vec3 step = position - _oldPosition; glm::dot(step, step) > CheckDistanceForRaycast * CheckDistanceForRaycast) {
    position = StoppedAtFirstContact(position);
  }
  node.SetPosition(_oldPosition = position);
  if (IsOutOfWorldBounds()) DestroyProcess(false);
}

/// A step ahead leads off the circle, the farther the longer it is.
Vec3 GoMissileLinear::OnCircle(Vec3 position) {
  if (const Node* parent = Row().LinkParentMove == 1 ? Parent() : nullptr) _startPosition = parent->Position();
  const Vec3 outwards = (position - _startPosition) * Vec3(1, 0, 1);
  if (!_circleRadius) _circleRadius = glm::length(outwards);
  GetNode().SetForward({-outwards.z, 0, outwards.x});
  return _startPosition * Vec3(1, 0, 1) + Normalize(outwards) * *_circleRadius + Up * position.y;
}

void GoMissileLinear::OnRotation(float speed, float delta) {
  if (!_isRotateAroundByStartPosition) GoMissileBase::OnRotation(speed, delta);
}

// ---- Homing

void GoMissileLinear::Home(float delta) {
  // A target that has gone back to its pool comes out again as somebody else.
  if (!_targetTrasform || !_targetTrasform->IsActive()) _targetTrasform = FindTarget();
  const MissileMaster& row = Row();
  float from = float(row.CustomParam1) * 0.001f;
  float until = row.DistanceDivision >= 1 ? float(row.DistanceDivision) * 0.001f : 99;
  if (!_targetTrasform || _elapsedTime < from || _elapsedTime > until) return;

  Node& node = GetNode();
  Vec3 facing = node.Forward(), way = (_targetTrasform->Position() - node.Position()) * Vec3(1, 0, 1);
  if (IsInCone(way, facing)) {
    node.SetForward(RotateTowards(facing, way, delta * row.GuideCurveSpeed));
  } else {
    _targetTrasform = FindTarget();
  }
}

bool GoMissileLinear::IsInCone(Vec3 way, Vec3 facing) const {
  float length = glm::length(way);
  if (length < 1e-7f) return true;
  float radians = std::acos(std::clamp(glm::dot(way, facing) / length, -1.0f, 1.0f));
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
    if (square >= bestSquare || !IsInCone(way * Vec3(1, 0, 1), facing) || foe->IsDie() || !foe->IsActive()) continue;
    best = foe.get();
    bestSquare = square;
  }
  return best ? &best->GetNode() : nullptr;
}

// ---- Long steps

Vec3 GoMissileLinear::StoppedAtFirstContact(Vec3 position) const {
  const Vec3 facing = GetNode().Forward();
  uint32_t layers = BattleManager::Instance()->Util()->GetCollisionLayerByTargetTeam(MyTeam());
  auto hit = Physics::Raycast(_oldPosition, facing, Distance(_oldPosition, position), layers);
  if (!hit || std::ranges::find(_collisionLog, hit->Collider->InstanceId()) != _collisionLog.end()) return position;
  Vec3 edge = hit->Collider->WorldBounds().ClosestPoint(_oldPosition);
  return Vec3(edge.x, position.y, edge.z) + facing * 0.1f;
}

/// A wall that has thrown it back isn't done with: it must hold the next time, too.
void GoMissileLinear::CommonCollisionProcess(Collider& collider) {
  const int32_t id = collider.InstanceId(), obstacles = ObstacleCollisionCount();
  GoMissileBase::CommonCollisionProcess(collider);
  if (!IsOnField() || ObstacleCollisionCount() != obstacles) return;
  if (std::ranges::find(_collisionLog, id) == _collisionLog.end()) _collisionLog.push_back(id);
}

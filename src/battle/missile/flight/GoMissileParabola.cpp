/*
 * Brings a missile down on a point on the ground, either as a body thrown under gravity or along a
 * computed arc. `OnShootStart` must have set `_targetPos` before `ShootInternal` picks one of the
 * two by `ForceSplashRate`. From then on `_arc` tells them apart: if it is filled, `Fly` moves the
 * node itself, otherwise physics does and `Fly` only watches for the ground. Both ways end in
 * `Land`.
 */
#include "battle/missile/flight/GoMissileParabola.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/root/BattleTime.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "master/attack/MissileMaster.h"

namespace {
// Serves both as the height that counts as landed and as the one it is left at.
constexpr float LandedHeight = 0.01f;
/// In slower time its steps are too short to tell a direction.
constexpr float SlowestTimeToTurn = 0.2f;
}  // namespace

/// One that is aimed at nothing goes the way it looks.
void GoMissileParabola::OnShootStart() {
  const MissileMaster& row = Row();
  const Vec3 from = GetNode().Position() * Vec3(1, 0, 1);
  const Vec3 way = (_targetPos ? *_targetPos - from : GetNode().Forward()) * Vec3(1, 0, 1);
  float amount = row.DistanceDivision == 1 ? DistanceByVolleyPlace()
                                           : float(Random::Shared().Range(row.DistanceMin, row.DistanceMax));
  // An amount of 500 means 5 units if absolute, otherwise half the way to the target.
  _distance = row.UseAbsDistance == 1 ? amount * 0.01f : amount * 0.001f * glm::length(way);
  _targetPos = from + Normalize(way) * _distance;
}

void GoMissileParabola::ShootInternal() {
  GoMissileBase::ShootInternal();
  if (!IsOnField()) return;
  if (!_rigidbody) _rigidbody = Get<Body>();
  Row().ForceSplashRate != 0 ? Throw() : BeginArc();
}

/// Where no throw at its angle reaches the point, it drops.
void GoMissileParabola::Throw() {
  // An angle in degrees, 45 if none is given. Towards 90 the slope would grow without limit, hence
  // the cap.
  const int32_t degrees = Row().CustomParam1 < 1 ? 45 : std::min(Row().CustomParam1, 80);
  const float slope = std::tan(float(degrees) * std::numbers::pi_v<float> / 180);
  const Vec3 way = *_targetPos - GetNode().Position(), overGround = way * Vec3(1, 0, 1);
  const float distance = glm::length(overGround), fall = distance * slope - way.y;
  // This is the speed over the ground at which gravity pulls it down by `fall` just when it has
  // covered `distance`. With gravity 10, a distance of 10 and a fall of 10 it is about 7.07.
  const float speed = fall > 0 ? std::sqrt(Physics::Gravity() * distance * distance / (2 * fall)) : 0;

  _arc.reset();
  if (!_rigidbody) _rigidbody = GetNode().Add<Body>();
  _rigidbody->IsKinematic = false;
  _rigidbody->UsesGravity = true;
  _rigidbody->Velocity = (Normalize(overGround) + Up * slope) * speed;
  GetNode().SetForward(overGround);
}

void GoMissileParabola::BeginArc() {
  // Physics must not pull at a node that the arc moves.
  RestBody();
  const bool isAutomatic = Row().CustomParam1 < 1;
  // The automatic value grows with the distance: 6 units give 20, and from 12 on it stays at 40.
  float gravity = isAutomatic ? std::clamp(_distance / 12 * 40, 15.0f, 40.0f) : float(Row().CustomParam1) * 0.01f;
  // With a given gravity, throws under 6 units are slowed down: 3 units halve the rate.
  _moveRate = isAutomatic ? 1 : std::clamp(_distance / 6, 0.1f, 1.0f);
  _arc.emplace(GetNode().Position(), *_targetPos, gravity, 1);
  _arcLength = DistanceXZ(GetNode().Position(), *_targetPos);
  _travelled = 0;
  _currentSpeed = float(Data()->SpeedStart());
}

void GoMissileParabola::Fly(float delta) { _arc ? SimulateProjectile2(delta) : CheckGround(); }

/// However long its last step is, it lands on the point that was marked.
void GoMissileParabola::SimulateProjectile2(float delta) {
  _currentSpeed = Accelerated(_currentSpeed, delta);
  _travelled += delta * _moveRate * _currentSpeed * SpeedBonus() * SpeedFactor;
  // Tested before the division, so an arc of no length lands at once instead of dividing by zero.
  const bool hasArrived = _travelled >= _arcLength;
  const Vec3 position = hasArrived ? *_targetPos : _arc->SampleByProgress(_travelled / _arcLength);

  Node& node = GetNode();
  if (BattleTime::GetTimeScale(MyTeam()) > SlowestTimeToTurn && Time::Scale() > SlowestTimeToTurn) {
    node.SetForward(position - node.Position());
  }
  node.SetPosition(position);
  // The arc may also touch the ground early. One that starts there and hasn't moved yet flies on.
  if (!hasArrived && (position.y > 0 || _travelled <= 0)) return;
  ShowEffect(Row().ObstacleCollisionEffect, position * Vec3(1, 0, 1));
  Land(position);
}

void GoMissileParabola::CheckGround() {
  Vec3 position = GetNode().Position();
  // Without the look at the velocity, a throw from the ground would land while it still rises.
  if (position.y <= LandedHeight && _rigidbody->Velocity.y <= 0) Land(position);
}

void GoMissileParabola::Land(Vec3 position) {
  // Stops the body first, or it would sink on while the last contacts are awaited.
  RestBody();
  GetNode().SetPosition({position.x, LandedHeight, position.z});
  EndAfterContacts();
}

void GoMissileParabola::Clear() {
  GoMissileBase::Clear();
  // Otherwise a thrown body would keep falling after its flight is over.
  RestBody();
}

void GoMissileParabola::RestBody() {
  if (!_rigidbody) return;
  _rigidbody->IsKinematic = true;
  _rigidbody->UsesGravity = false;
  _rigidbody->Velocity = Vec3(0);
}

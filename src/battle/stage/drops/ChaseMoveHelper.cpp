/*
 * Moves a node one step towards its target at each call, steering from afar and closing in by a
 * share of the rest when near.
 */
#include "battle/stage/drops/ChaseMoveHelper.h"

#include "battle/root/BattleTime.h"

bool ChaseMoveHelper::Update(float delta, Vec3 target) {
  if (!_parent) return false;
  _currentSpeed = std::min(_currentSpeed + BattleTime::DeltaTime() * MoveAccel, MaxSpeed);
  _curveSpeed += BattleTime::DeltaTime() * CurveAccel;

  Vec3 position = _parent->Position();
  if (Distance(position, target) > 2) {
    // One that set out right on its target has no heading to turn.
    bool hasHeading = Normalize(_direction) != Vec3(0);
    _direction = hasHeading ? RotateTowards(_direction, target - position, _curveSpeed * delta) : target - position;
    _parent->SetPosition(position + Normalize(_direction) * delta * _currentSpeed);
    return true;
  }
  // At speed 20 and a delta of 0.02 each step covers 0.4 of the rest: 1 unit shrinks to 0.6, then
  // to 0.36, which counts as arrived.
  position = Lerp(position, target, _currentSpeed * delta);
  _parent->SetPosition(position);
  return Distance(position, target) >= 0.5f;
}

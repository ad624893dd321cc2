#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Node.h"

class Collider;
class GoCharacterBase;
class GoMissileBase;

/// What a missile does when it touches something, and how much of that it can bear in one flight.
class MissileHits {
public:
  explicit MissileHits(GoMissileBase& missile) : _missile(missile) {}

  void Begin();
  void End();
  void AddMaxPentraitCount(int32_t count) { _maxPenetraitCount += count; }
  void AddMaxObstacleCount(int32_t count) { _maxObstacleCount += count; }
  int32_t ObstacleCollisionCount() const { return _obstacleCollisionCount; }

  /// Hurts a target before it asks whether the missile is spent, so that the last hit counts as fully as the others.
  void Touch(Collider& collider);
  void ObstacleCollisionProcess(Collider& collider);

private:
  void RemoveHostileMissile(Collider& collider) const;
  bool PassesFeetOf(const Collider& collider) const;
  void Strike(Collider& collider);
  void ShowStrike(const Collider& collider, const GoCharacterBase& character) const;
  void RentForwardBox();

  GoMissileBase& _missile;
  int32_t _attackCount = 0, _maxPenetraitCount = 0;
  int32_t _obstacleCollisionCount = 0, _maxObstacleCount = 0;
  int32_t _penetraitReduceDamage = 0;  // thousandths of the attack for each earlier hit
  Handle<Node> _forwardBox;
  Subscription _forwardBoxTouches;
};

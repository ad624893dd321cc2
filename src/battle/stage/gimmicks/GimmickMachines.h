#pragma once
#include "battle/character/CharacterAnimation.h"
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "engine/core/Routine.h"

enum class E_Direction4 : int32_t;
class DamageParameter;
class DataMissileScript;
class MissileShooter;
struct GimmickCreatorMoveTrap;

// Gimmicks that run by the game's clock alone. Speeds are hundredths of a cell a second; at 0 they stand.

/// Fires ahead for the enemy team, again and again. With an animation the shots come when its attack says so.
class GoGimmickMissileTower : public GoGimmickBase {
  Maybe<CharacterAnimation> _characterAnimation;
  std::string _attackTrigger = "Attack1";
  FIELDS(_characterAnimation, _attackTrigger)

public:
  Task<> InitializeAsync(Ref<DataMissileScript> script, E_Direction4 direction, float startDelay, float shotDelay);
  Task<> Shot();

private:
  Routine KeepFiring(float startDelay, float shotDelay);

  Ref<DamageParameter> _damageParameter;
  Ref<MissileShooter> _shooter;
  Ref<DataMissileScript> _missileScript;
};

/// Slides a trap or a block to and fro.
class GoGimmickMoveTrap : public GoGimmickBase {
public:
  Task<> InitializeAsync(Handle<GimmickCreatorMoveTrap> settings);
  /// Between its parent and `end`, for as long as it exists.
  static Task<> Move(Handle<Node> moved, Vec3 end, float duration, float startDelay, float endDelay);
};

/// Slides ahead, once.
class GoGimmickMoveWall : public GoGimmickBase {
public:
  Task<> InitializeAsync(int32_t speed, int32_t length, float delay);
  Task<> MoveAsync(float delay, Vec3 target, float duration);
};

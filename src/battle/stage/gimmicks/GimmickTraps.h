#pragma once
#include "battle/character/CollisionEventHandler.h"
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "engine/animation/Animator.h"
#include "engine/core/Routine.h"

class GoTrapGround;
struct GimmickCreatorSpawnTrapByTime;

// Traps in the floor. Their times are seconds of the game's clock, which no team's slowing changes.

/// Warns, strikes and rests, in turn and for ever.
class GoGimmickFootTrapAutoTimer : public GoGimmickBase {
  Handle<Node> _baseImage, _warningImage, _activeImage;
  FIELDS(_baseImage, _warningImage, _activeImage)

public:
  Task<> InitializeAsync(float startDelay, float warningTime, float activeTime, float deActiveTime);

private:
  void ShowOnly(const Handle<Node>& image);
  Routine Cycle(float startDelay, float warningTime, float activeTime, float deActiveTime);

  Handle<GoTrapGround> _trap;
};

/// Warns when a hero of the player steps on it, and then strikes. Its kinds give it its looks.
class GoGimmickTriggerFootTrap : public GoGimmickBase {
  Maybe<CollisionEventHandler> _collider;  // feels the step
  FIELDS(_collider)

public:
  Task<> InitializeAsync(float warningTime, float activeTime);
  virtual void Ready() = 0;
  virtual void Attack() = 0;
  virtual void Normal() = 0;

private:
  Routine Spring(float warningTime, float activeTime);

  Handle<GoTrapGround> _trap;
};

class GoGimmickTriggerFootTrap3D : public GoGimmickTriggerFootTrap {
  Handle<Animator> _animator;
  FIELDS(_animator)

public:
  void Ready() override { _animator->SetTrigger("Ready"); }
  void Attack() override { _animator->SetTrigger("Attack"); }
  void Normal() override { _animator->SetTrigger("Normal"); }
};

class GoGimmickTriggerFootTrapImage : public GoGimmickTriggerFootTrap {
  Handle<Node> _baseImage, _warningImage, _activeImage;
  FIELDS(_baseImage, _warningImage, _activeImage)

public:
  void Ready() override { ShowOnly(_warningImage); }
  void Attack() override { ShowOnly(_activeImage); }
  void Normal() override { ShowOnly(_baseImage); }

private:
  void ShowOnly(const Handle<Node>& image);
};

/// Rows of traps on the walkable cells ahead of it, which come on one after another, each after a warning, and stay.
class GoGimmickSpawnTrapByTime : public GoGimmickBase {
public:
  Task<> InitializeAsync(Handle<GimmickCreatorSpawnTrapByTime> settings);

private:
  Task<Handle<Node>> MakeTrapAsync(Handle<GimmickCreatorSpawnTrapByTime> settings, Int2 cell);
  Routine Advance(float startDelay, float spawnDelay);

  std::vector<std::vector<Handle<Node>>> _cacheTraps;  // the nearest row first
  std::vector<Handle<Node>> _warningMarks;
};

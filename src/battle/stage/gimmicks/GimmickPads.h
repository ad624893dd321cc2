#pragma once
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "engine/physics/SphereCollider.h"
#include "engine/ui/world/SpriteRenderer.h"

enum class E_Direction4 : int32_t;
enum class E_Team : int32_t;
class CollisionEventHandler;
struct GimmickCreatorJump;

// Gimmicks that act on whoever stands on them. Each does nothing without a `CollisionEventHandler` on its node.

/// Blows one team along its direction, half as hard from the middle of its length on. The neutral team's blows all.
class GoGimmickFan : public GoGimmickBase {
  Maybe<SpriteRenderer> _spriteRenderer;
  Maybe<Node> _fx;  // made for a length of 9
  FIELDS(_spriteRenderer, _fx)

public:
  /// `speed` in tenths of a unit a second; `length` in cells, its own among them.
  Task<> InitializeAsync(E_Direction4 direction, int32_t speed, int32_t length, E_Team team);
  Task<> CreateTileAsync(int32_t length);
};

/// Slows one team and the neutral one for as long as they stand on it. The neutral team's slows all.
class GoGimmickSlowTile : public GoGimmickBase {
  Handle<SphereCollider> _collider;
  Maybe<Node> _fxRoot;  // made one unit across
  FIELDS(_collider, _fxRoot)

public:
  /// How much it slows is in the row of its effect; the rate has no say.
  Task<> InitializeAsync(E_Team team, E_Direction4 direction, int32_t downSpeedRate, float radius);

private:
  void Update() override;

  Handle<CollisionEventHandler> _eventHandler;
  float _sinceRenewal = 0;
};

/// Throws everybody who doesn't fly to one spot.
class GoGimmickJump : public GoGimmickBase {
  Handle<SpriteRenderer> _spriteRenderer;
  FIELDS(_spriteRenderer)

public:
  Task<> InitializeAsync(Vec3 target, Handle<GimmickCreatorJump> settings);
};

/// When a hero of the player steps on it, the control hero is gone for a second and comes back at one spot.
class GoGimmickTeleport : public GoGimmickBase {
  Handle<SpriteRenderer> _spriteRenderer;
  FIELDS(_spriteRenderer)

public:
  Task<> InitializeAsync(Vec3 target);

private:
  Task<> CarryAsync(Vec3 target);
};

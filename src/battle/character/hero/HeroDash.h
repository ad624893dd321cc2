#pragma once
#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

class GoCharacterHero;

/// A hero's dash with the short pause after it, and the driver that dashes for the player.
class HeroDash : public Object {
public:
  explicit HeroDash(Handle<GoCharacterHero> hero) : _hero(std::move(hero)) {}

  /// While the driver dashes, a player's own dash doesn't have to wait for it: it takes the next one ahead of its time.
  Task<> DashAsync(Vec3 target, float speed);
  void StartAuto();
  void StopAuto() { _autoDashDispose.Dispose(); }

private:
  Routine DashAndAttack(Vec3 target, float speed);
  Routine Rush(Vec3 target, float speed);
  Task<> ShowEffectAsync();
  /// From the hero to where an automatic dash goes.
  Vec3 ChooseAutoDirection();

  Handle<GoCharacterHero> _hero;
  Subscription _autoDashDispose;
  /// The player has dashed while the driver had just used up the dash: the next automatic one comes later for it.
  bool _isAhead = false;
};

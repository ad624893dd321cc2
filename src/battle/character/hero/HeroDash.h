#pragma once
#include "engine/core/Routine.h"
#include "engine/core/Subject.h"
#include "engine/core/Vector.h"

class GoCharacterHero;

/// A hero's dash with the short pause after it, and the driver that dashes for the player.
class HeroDash : public Object {
public:
  explicit HeroDash(Handle<GoCharacterHero> hero) : _hero(std::move(hero)) {}

  Task<> DashAsync(Vec3 target, float speed);
  /// From its first step until the hero fights again.
  bool IsRunning() const { return _isStarting || (_coDash && _coDash->IsRunning()); }
  /// Ends it where it is, without a word.
  void Cancel();
  /// Tells that the dash has ended, once for each dash.
  void AnnounceEnd();

  void StartAuto();
  void StopAuto() { _autoDashDispose.Dispose(); }

private:
  Routine DashAndAttack(Vec3 target, float speed);
  Routine Rush(Vec3 target, float speed);
  Task<> ShowEffectAsync();
  /// From the hero to where an automatic dash goes.
  Vec3 ChooseAutoDirection();

  Handle<GoCharacterHero> _hero;
  Handle<Routine::State> _coDash;
  bool _isStarting = false, _flagDashEnd = false;
  Subscription _autoDashDispose;
};

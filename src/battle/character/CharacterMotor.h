#pragma once
#include <optional>

#include "engine/core/Routine.h"
#include "engine/core/Vector.h"

class DamageParameter;
class GoCharacterBase;

/// How a character walks, turns, is thrown back and jumps, all in the time of its team; and the attack of its body
/// while it runs into others. Each life has a new one.
class CharacterMotor : public Object {
public:
  explicit CharacterMotor(GoCharacterBase& character);
  ~CharacterMotor() override;

  void Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation);
  void Stop();
  /// From `Move` until the next stop or knock-back.
  bool IsWalking() const { return _velocityForCheck; }
  bool IsMoving() const { return Velocity != Vec3(0); }
  /// Hands the velocities to the body, and brings a character back that has left the stage.
  void FixedStep();
  void Update() {
    if (_knockback == Push::Flying) StepKnockback();
  }

  void TurnTo(Vec3 point, float rotationSpeed);
  void TurnAlong(Vec3 direction, float rotationSpeed);
  void Face(Vec3 point);

  /// False where it is locked or has no power, and behind the screen saver.
  bool StartKnockback(Vec3 direction, float power, float time);
  /// Of the running one; cancelled where that is cut short.
  Task<> KnockbackEnd() { return _knockbackEnd.emplace().Wait(); }
  void ForceStopKnockback();
  bool IsKnockBack() const { return _knockback != Push::None; }

  Task<> JumpAsync(Vec3 target, float time, bool isLookTarget, float gravity, std::string trigger);
  bool IsJump() const { return _isJump; }
  /// Its flight isn't its own will any more: it wakes when it lands.
  void LoseFlight() { _isThrown = _isJump; }
  bool IsThrown() const { return _isThrown; }
  Routine CoDash(Vec3 target, float speed, Completion<> end);

  void SetBodyDamage(bool enable, float damage, int32_t knockBackPower);
  /// A motion carries it forward, or backward for a rate below 0.
  void StartLunge(float rate, bool hurts);
  void EndLunge();

  Vec3 Velocity{0}, WindVelocity{0}, GravityVelocity{0};
  bool IsKnockBackLock = false, IsDirectionLocked = false;
  bool IsBodyDamage = false;
  int32_t BodyKnockBackPower = 100;
  Ref<DamageParameter> BodyDamage;

private:
  enum class Push { None, Due, Flying };

  bool CanTurn() const;
  void ShowWalk(float speed, float power);
  void RaiseDust();
  void StepKnockback();
  bool IsPushedOffTheGround() const;
  void KeepInsideStage();

  Handle<GoCharacterBase> _character;
  bool _velocityForCheck = false, _isJump = false, _isThrown = false, _isBodyDamageByAnimation = false;
  int32_t _flight = 0;  // the latest; it ends those before it
  float _curMoveDustTime = 0;
  Push _knockback = Push::None;
  Vec3 _push{0};
  float _pushTimeLeft = 0;
  Clock _pushClock = Clock::Game;
  std::optional<Completion<>> _knockbackEnd;
};

/*
 * Gathers walking, lunges, dashes, wind and gravity into one velocity, which the fixed step scales
 * by the team's time and hands to the physics body. Walking, dashing and lunging only write
 * `Velocity`; nothing moves until `FixedStep` runs. A knock-back overrides them in stages: it is
 * stored as due, added to the body once by the fixed step, then timed by `Update` until it ends. A
 * jump goes past the body and places the node itself each frame. Turning is refused while the
 * direction is locked and for characters that are dead or out of control.
 */
#include "battle/character/CharacterMotor.h"

#include "base/device/PerformanceController.h"
#include "base/motion/Parabola.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/StageBackgroundManager.h"
#include "domain/data/character/DataCharacter.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr float SlowestWalk = 0.001f, DustPeriod = 0.24f, PushPerPower = 10, DashSeconds = 0.15f, FlyersRadius = 0.3f;

Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }

/// A body that begins to hurt also hits whom it touches already.
void TouchAnew(GoCharacterBase& character) {
  if (character.Collider()->IsEnabled()) character.ColliderTimer(0.05f);
}
}  // namespace

CharacterMotor::CharacterMotor(GoCharacterBase& character) : _character(&character) {}
CharacterMotor::~CharacterMotor() = default;

void CharacterMotor::Move(Vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  auto& character = *_character;
  if (character.IsDie() || character.IsCantControlState()) return;

  // Even at a move speed or power of 0 this leaves 0.001, so that walking doesn't collapse into
  // standing still.
  float speed = std::max(character.Status()->MoveSpeed() * power, SlowestWalk);
  if (isMoveAnimation) ShowWalk(speed, power);
  RaiseDust();

  direction = Normalize(direction);
  if (lookDirection) TurnTo(character.Position() + direction, character.LookAtRotationSpeed());
  // A vehicle drives where its nose points, not where it was told to go. The turn above must come
  // first, so that this step already uses the new facing.
  if (character.Data()->IsVehicle()) direction = character.GetNode().Forward();
  // The cap comes after `ShowWalk`, so the animation follows the uncapped speed.
  speed = std::min(speed, GlobalConfigMaster::GetFloat(E_GlobalConfig::MaxMoveSpeedNew));
  Velocity = IsKnockBack() ? Vec3(0) : direction * speed;
  _velocityForCheck = true;
}

void CharacterMotor::ShowWalk(float speed, float power) {
  // A rate of 1 is the speed the animation was made for: with a default of 2, a speed of 3 plays
  // it at 1.5.
  float rate = speed / _character->Data()->DefaultMoveSpeedForAnimation();
  _character->SetMoveAnimationSpeed(rate, power);
  for (auto& animation : _character->ExtensionAnimations()) {
    if (!animation->GetNode().IsActive()) continue;
    animation->SetMoveSpeed(rate);
    animation->Run(rate);
  }
}

void CharacterMotor::RaiseDust() {
  // The clock runs only while `Move` is called. With frames of 0.1 s the third call reaches 0.3,
  // passes 0.24 and raises dust. Where there is no effect or the character is inactive, the time
  // is kept, so the first dust comes at once later on.
  _curMoveDustTime += BattleTime::GetDeltaTime(_character->MyTeam());
  if (_curMoveDustTime <= DustPeriod || _character->DustEffect().empty() || !_character->IsActive()) return;
  _curMoveDustTime = 0;
  BattleManager::Instance()
      ->Util()
      ->CreateEffectAsync(std::string(_character->DustEffect()), _character->Position(), 2)
      .Forget();
}

// Wind and gravity stay, and the body itself keeps its speed until the next fixed step.
void CharacterMotor::Stop() {
  _velocityForCheck = false;
  Velocity = Vec3(0);
}

void CharacterMotor::FixedStep() {
  auto& character = *_character;
  auto& body = character.Rigidbody();
  if (!body) return;
  // The push is added exactly once, in a physics step. Its time starts to run only afterwards,
  // because `Update` counts down only in the state `Flying`.
  if (_knockback == Push::Due) {
    Stop();
    body->Velocity += _push;
    _knockback = Push::Flying;
  }
  // From here on the body flies by physics alone: writing `Velocity` to it would wipe out the
  // push. A flyer that is stopped by an obstacle still counts as knocked back until the time is
  // over.
  if (IsKnockBack()) {
    if (IsPushedOffTheGround()) body->Velocity = Vec3(0);
    return;
  }

  // The dead and the snared feel neither wind nor gravity, and aren't brought back into the stage
  // either.
  bool isHeld = character.IsDie() || character.TimeEffect()->IsSnare();
  body->Velocity =
      isHeld ? Vec3(0) : (Velocity + WindVelocity + GravityVelocity) * BattleTime::GetTimeScale(character.MyTeam());
  if (!isHeld && character.CheckOutBound()) KeepInsideStage();
}

/// Only walls stop those who fly. Yet above a rock nobody sees them, and above water nobody reaches them.
bool CharacterMotor::IsPushedOffTheGround() const {
  if (_character->Data()->MoveType() != E_MoveType::Flying) return false;
  const uint32_t layers = BattleManager::Instance()->Util()->LayerMaskFieldObjectWithUnwalkable;
  const Vec3 place = _character->Position() + Up * 0.5f, velocity = _character->Rigidbody()->Velocity;
  const Vec3 next = place + velocity * Time::FixedStep();
  if (velocity == Vec3(0) || !Physics::CheckSphere(next, FlyersRadius, layers)) return false;
  // Who touches something already may still be pushed away from it.
  return !Physics::CheckSphere(place, FlyersRadius, layers) ||
         Physics::Linecast(place, next + Normalize(velocity) * FlyersRadius, layers);
}

void CharacterMotor::KeepInsideStage() {
  auto stage = StageBackgroundManager::Current();
  auto& battle = BattleManager::Instance();
  Vec3 position = _character->Position();
  if (!stage || !battle || stage->WorldBound().Contains(position)) return;
  _character->GetNode().SetPosition(battle->Util()->GetNearestPosition(position));
}

bool CharacterMotor::CanTurn() const {
  return !IsDirectionLocked && !_character->IsDie() && !_character->IsCantControlState();
}

void CharacterMotor::TurnTo(Vec3 point, float rotationSpeed) {
  if (!CanTurn()) return;
  TurnAlong(point - _character->Position(), rotationSpeed);
  // The whole target is remembered even if this frame turns only part of the way, while the shoot
  // direction is the facing reached so far.
  _character->_life.LastLookTargetPosition = point;
  _character->_shootDirection = _character->GetNode().Forward();
}

void CharacterMotor::TurnAlong(Vec3 direction, float rotationSpeed) {
  if (!CanTurn()) return;
  Node& node = _character->GetNode();
  Vec3 facing = node.Forward(), wanted = Normalize(Level(direction));
  // No level direction is left where the point is straight above or below. The second test skips
  // turns of less than about 0.08 degrees.
  if (wanted == Vec3(0) || glm::dot(facing, wanted) > 0.999999f) return;
  node.SetForward(Level(RotateTowards(facing, wanted, BattleTime::GetDeltaTime(_character->MyTeam()) * rotationSpeed)));
  _character->UpdateRotation();
}

void CharacterMotor::Face(Vec3 point) {
  if (!CanTurn()) return;
  _character->_life.LastLookTargetPosition = point;
  _character->GetNode().SetForward(Level(point - _character->Position()));
  _character->UpdateRotation();
}

bool CharacterMotor::StartKnockback(Vec3 direction, float power, float time) {
  if (IsKnockBackLock || power <= 0 || PerformanceController::CurrentType() == PerformanceType::ScreenSaver)
    return false;
  // A new push replaces a running one; whoever waits for the end of the old one is cancelled here.
  _knockbackEnd.reset();
  _knockback = Push::Due;
  // The direction isn't normalized, so its length counts too: a power of 3 along a direction of
  // length 1 gives a push of 30.
  _push = Level(direction) * (power * PushPerPower);
  _pushTimeLeft = time;
  // While the game all but stands still, its own clock would hardly ever end the push, so real
  // time is used. The choice holds for the whole push.
  _pushClock = Time::Scale() <= 0.01f ? Clock::Real : Clock::Game;
  return true;
}

void CharacterMotor::StepKnockback() {
  _pushTimeLeft -= Time::Delta(_pushClock);
  if (_pushTimeLeft > 0) return;
  // The completion is taken out first, since `ForceStopKnockback` would cancel it. It is set last,
  // so that those who waited find the knock-back over.
  auto end = std::exchange(_knockbackEnd, {});
  ForceStopKnockback();
  if (end) end->Set();
}

void CharacterMotor::ForceStopKnockback() {
  if (auto& body = _character->Rigidbody()) body->Velocity = Vec3(0);
  Stop();
  _knockback = Push::None;
  _knockbackEnd.reset();
}

Task<> CharacterMotor::JumpAsync(Vec3 target, float time, bool isLookTarget, float gravity, std::string trigger) {
  auto character = _character;
  if (character->Status()->MoveSpeed() <= 0 || character->IsCantControlState()) {
    // A jump that can't start reports itself as complete on the spot, so that listeners don't wait
    // for a landing. The dead report nothing.
    character->_subjectJumpPosition.Send(character->Position(), 1);
    co_return;
  }
  if (character->IsDie()) co_return;

  Parabola flight(character->Position(), target, gravity, time);
  Vec3 startDirection = Normalize(target - character->Position());
  const int32_t number = ++_flight;
  _isJump = true;
  character->Animation()->JumpAsync(trigger).Forget();
  for (bool hasLanded = false; !hasLanded;) {
    co_await NextFrame();
    // The character may have gone or begun another life with a new motor, so both are checked
    // before a member of this one is read. A later jump has raised the number and takes over
    // `_isJump`.
    if (!character || character->_motor.get() != this || number != _flight) co_return;
    float seconds = BattleTime::GetDeltaTime(character->MyTeam());
    if (seconds <= 0) continue;

    Vec3 point = flight.Sample(seconds);
    // Landing means reaching height 0, not using up the time: towards a target above the ground
    // the loop goes on until the point has come down.
    hasLanded = point.y <= 0;
    if (hasLanded && target.y <= 0 && flight.Rate() >= 1) point = target;  // a long frame must not carry it further
    character->GetNode().SetPosition({point.x, std::max(0.0f, point.y), point.z});
    if (character->_shadow) character->_shadow->SetPosition(Level(point));
    auto hero = isLookTarget ? character->ControlHeroPosition() : std::nullopt;
    character->LookAtUpdateByDirection(hero ? *hero - point : startDirection, 2);
    character->_subjectJumpPosition.Send(Level(point), flight.Rate());
  }
  _isJump = false;
  // Logic that was taken away in mid-air by `LoseFlight` is given back once, at the landing.
  if (std::exchange(_isThrown, false)) character->ResumeLogic();
}

Routine CharacterMotor::CoDash(Vec3 target, float speed, Completion<> end) {
  Face(target);
  // At a speed of 2 and a move speed of 4 the pace is 2 * 12 = 24.
  float pace = speed * std::max(SlowestWalk, _character->Status()->MoveSpeed() * 3);
  for (float elapsed = 0; elapsed < DashSeconds;) {
    _character->Animation()->Run(2);
    // Written anew each frame, so that the dash follows the current facing and overrides what
    // others have set meanwhile.
    Velocity = _character->GetNode().Forward() * pace;
    elapsed += BattleTime::GetDeltaTime(_character->MyTeam());
    co_await NextFrame();
  }
  _character->Stop();
  if (auto& foe = _character->Target()) Face(foe->Position());
  end.Set();
}

void CharacterMotor::SetBodyDamage(bool enable, float damage, int32_t knockBackPower) {
  // Only the change from off to on counts, so this must come before the flag is set.
  if (enable && !IsBodyDamage) TouchAnew(*_character);
  IsBodyDamage = enable;
  BodyKnockBackPower = knockBackPower;
  // The attack value is read now, not at the hit. Damage types that were added to the old
  // parameter are carried over below.
  auto old = std::exchange(BodyDamage, New<DamageParameter>(E_DamageType::BodyAttack, _character->Status()->Atk(),
                                                            &_character->GetNode(), damage));
  if (!old) return;
  for (auto type : old->DamageTypes().Items()) BodyDamage->AddDamageType(type);
}

void CharacterMotor::StartLunge(float rate, bool hurts) {
  if (hurts) {
    if (!IsBodyDamage) TouchAnew(*_character);
    // Set before `SetBodyDamage`, which would otherwise touch anew a second time.
    _isBodyDamageByAnimation = IsBodyDamage = true;
    if (!BodyDamage) SetBodyDamage(true, 1, 100);
  }
  Velocity = _character->GetNode().Forward() * (_character->Status()->MoveSpeed() * rate);
}

void CharacterMotor::EndLunge() {
  Velocity = Vec3(0);
  // Only a lunge that hurts switches the body's damage off again; after a harmless one it stays as
  // it was.
  if (std::exchange(_isBodyDamageByAnimation, false)) SetBodyDamage(false, 1, 100);
}

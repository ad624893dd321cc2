/*
 * Drives a tower that shoots at intervals, a trap or block that slides back and forth, and a wall
 * that slides once. Each initializer prepares what is needed, starts the lasting motion or routine
 * without awaiting it, and returns, so that building the stage can go on. The two sliders share
 * the conversion from speed and length to a duration, and both must rule out a speed of zero
 * before they use it.
 */
#include "battle/stage/gimmicks/GimmickMachines.h"

#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/gimmicks/GoTrapGround.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Easing.h"
#include "engine/core/Waits.h"
#include "engine/scene/NodeTweens.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/ConstExtension.h"

namespace {
// Speed is in hundredths of a cell a second, and a track of `length` cells has length - 1 steps:
// speed 50 over 3 cells takes 4 seconds. The speed must not be 0, as it divides.
float SlideTime(int32_t speed, int32_t length) { return 100 / float(speed) * float(length - 1); }
Task<> WaitWholeMs(float seconds) { return DelayMs(RoundEven(seconds * 1000)); }
}  // namespace

Task<> GoGimmickMissileTower::InitializeAsync(Ref<DataMissileScript> script, E_Direction4 direction, float startDelay,
                                              float shotDelay) {
  _missileScript = std::move(script);
  _shooter = BattleManager::Instance()->Util()->CreateMissileShooter(E_Team::Enemy, nullptr);
  _damageParameter = New<DamageParameter>(E_DamageType::Trap, 0, &GetNode());
  GetNode().SetForward(ConstExtension::ConvertWorldVector(direction));
  if (_characterAnimation) {
    _characterAnimation->Initialize(&GetNode());
    // With an animation, KeepFiring merely starts the attack and this event fires the shot, which
    // keeps the missile in step with the movement.
    _characterAnimation->OnShootEvent().Subscribe(this, [this](auto...) { Shot().Forget(); });
  }
  StartRoutine(KeepFiring(startDelay, shotDelay));
  co_return;
}

// Waits once, then fires and waits in turn: a start delay of 2 and a shot delay of 5 give attacks
// at about 2, 7 and 12 seconds. The loop has no end of its own.
Routine GoGimmickMissileTower::KeepFiring(float startDelay, float shotDelay) {
  co_await Delay(startDelay);
  for (;;) {
    if (_characterAnimation) {
      _characterAnimation->Attack(_attackTrigger);
    } else {
      Shot().Forget();
    }
    co_await Delay(shotDelay);
  }
}

Task<> GoGimmickMissileTower::Shot() {
  auto& battle = BattleManager::Instance();
  // From the Moving phase on shots are dropped while the routine keeps its rhythm. The battle is
  // looked up for each shot, as it may be gone by then.
  if (!battle || battle->Phase() >= BattlePhase::Moving) co_return;
  Vec3 muzzle = GetNode().Position() + BattleManager::DefalutShootPosUp;
  co_await _shooter->ShootAsync(muzzle, GetNode().Forward(), _missileScript, _damageParameter);
}

Task<> GoGimmickMoveTrap::InitializeAsync(Handle<GimmickCreatorMoveTrap> settings) {
  auto moved = co_await MakeAsync(ToText(settings->Prefab), &GetNode());
  // A prefab without this component, such as a plain obstacle, just slides.
  if (auto trap = moved->Get<GoTrapGround>()) trap->Initialize(0, E_DamageType::Trap);
  // Leaves before SlideTime would divide by zero; the prefab has been made already and stands
  // still.
  if (settings->Speed <= 0) co_return;
  Vec3 end = ConstExtension::ConvertWorldVector(settings->Direction) * float(settings->Length - 1);
  Move(moved, end, SlideTime(settings->Speed, settings->Length), settings->StartDelay, settings->EndDelay).Forget();
}

// Swings between `end` and the local origin, waiting `endDelay` at both. The handle is tested
// before each trip, which ends the loop once the node is gone.
Task<> GoGimmickMoveTrap::Move(Handle<Node> moved, Vec3 end, float duration, float startDelay, float endDelay) {
  co_await WaitWholeMs(startDelay);
  for (bool isOut = true; moved; isOut = !isOut) {
    co_await MoveLocalTo(moved, isOut ? end : Vec3(0), duration).Ease(Easing::Linear);
    co_await WaitWholeMs(endDelay);
  }
}

Task<> GoGimmickMoveWall::InitializeAsync(int32_t speed, int32_t length, float delay) {
  // Fixed here from the present position and facing, so the node must have been turned before. A
  // length of 3 moves it 2 units.
  Vec3 target = GetNode().Position() + GetNode().Forward() * float(length - 1);
  if (speed > 0) MoveAsync(delay, target, SlideTime(speed, length)).Forget();
  co_return;
}

Task<> GoGimmickMoveWall::MoveAsync(float delay, Vec3 target, float duration) {
  co_await WaitWholeMs(delay);
  co_await MoveTo(&GetNode(), target, duration).Ease(Easing::Linear);
}

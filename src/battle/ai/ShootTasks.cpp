/*
 * Makes a character fire, with an attack motion or without one. Each run hands a routine to
 * `Play`, which ends the action once the routine is over; the actions that need a foe end at once
 * where none is found.
 */
#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/character/CharacterAnimation.h"
#include "engine/core/Routine.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "master/define/CharacterEnums.h"

/// Fires one of the character's skills by one attack motion.
class NcShootAction : public NcAction {
public:
  int32_t AttackIndex = 1, SkillIndex = 1;
  float LookAtTime = 0;
  FIELDS(AttackIndex, SkillIndex, LookAtTime)

protected:
  /// Straight ahead without a target.
  Routine Shoot(Handle<GoCharacterBase> target, float attackRate) {
    // Has to come before the attack, which is told only the motion and the target, not the skill.
    Agent().SetAttackSkill(SkillIndex, attackRate);
    co_await Agent().AttackAsync(AttackIndex, target);
  }
};

/// At its target.
class NcShootTarget : public NcShootAction {
public:
  float AttackRate = 1;
  bool DisableLookAtDirect = false;
  FIELDS(AttackRate, DisableLookAtDirect)

private:
  void OnExecute() override {
    auto target = FindTarget();
    if (!target) return EndAction();
    Animation().ClearLocomotionSpeed();
    TurnTo(target, LookAtTime);
    // With the default `LookAtTime` of 0 `TurnTo` does nothing, and this call alone does the
    // aiming.
    if (!DisableLookAtDirect) Agent().LookAtDirect(target->GetNode().Position());
    Play(Shoot(target, AttackRate));
  }

  void OnUpdate() override {
    // A target that dies is replaced by a new one, and the run breaks off only when none is left.
    // The attack under way keeps the target it was given.
    if (!FindTarget()) EndAction();
  }
};

/// Leaves the character's target as it is.
class NcShootClosestEnemy : public NcShootAction {
  void OnExecute() override {
    auto closest = ClosestFoe();
    if (!closest) return EndAction();
    TurnTo(closest, LookAtTime);
    Agent().LookAtDirect(closest->GetNode().Position());
    Play(Shoot(closest, 1));
  }
};

/// Straight ahead.
class NcShootForward : public NcShootAction {
  void OnExecute() override {
    Animation().ClearLocomotionSpeed();
    TurnTo(Agent().Target(), LookAtTime);
    Play(Shoot(nullptr, 1));
  }
};

/// Several motions straight ahead, each with a pause after it.
class NcShootForwardCombo : public NcAction {
public:
  int32_t AttackIndex = 1, SkillIndex = 1, AttackCount = 2;
  float AttackDelay = 0, StartDelay = 0;
  bool UpdateTargetDirection = true;  ///< It keeps turning to the closest foe.
  FIELDS(AttackIndex, SkillIndex, AttackCount, AttackDelay, StartDelay, UpdateTargetDirection)

private:
  void OnExecute() override {
    // This routine never finishes by itself, so it runs beside the attacks; the end of the run
    // stops it.
    if (UpdateTargetDirection) PlayBeside(CoLookAt());
    Play(CoAttack());
  }

  Routine CoAttack() {
    if (StartDelay > 0) co_await Delay(StartDelay);
    for (int32_t i = 0; i < AttackCount; ++i) {
      Agent().SetAttackSkill(SkillIndex, 1);
      co_await Agent().AttackAsync(AttackIndex, nullptr);
      // The last motion has its pause too: with a count of 2 and a delay of 1 the action ends one
      // second after the second motion.
      if (AttackDelay > 0) co_await Delay(AttackDelay);
    }
  }

  Routine CoLookAt() {
    for (;;) {
      co_await NextFrame();
      if (auto closest = ClosestFoe()) Agent().LookAtUpdate(closest->GetNode().Position());
    }
  }
};

/// Fires straight ahead from the body's centre: once, or again and again for `LifeTime` seconds of its side.
class NcShootWithoutMotion : public NcAction {
public:
  int32_t SkillIndex = 1;
  float StartDelay = 0, LifeTime = 0, ShotDelay = 1;
  FIELDS(SkillIndex, StartDelay, LifeTime, ShotDelay)

private:
  void OnExecute() override { Play(CoAttackProcess()); }

  Routine CoAttackProcess() {
    if (StartDelay > 0) co_await Delay(StartDelay);
    if (LifeTime <= 0) co_return Fire();
    // The gap starts full, so the first shot falls in the first frame. With `LifeTime` 2.5,
    // `ShotDelay` 1 and frames of 0.25 seconds it fires in frames 1, 5 and 9.
    float life = 0, gap = ShotDelay;
    while (life <= LifeTime) {
      life += TeamDelta();
      gap += TeamDelta();
      if (gap >= ShotDelay) {
        Fire();
        gap = 0;
      }
      co_await NextFrame();
    }
  }

  void Fire() const { Agent().AttackWithoutMotion(SkillIndex, E_CharacterPosition::Center, nullptr); }
};

void AddShootTasks(TypeRegistry& types) {
  types.Add<NcShootTarget, NcShootClosestEnemy, NcShootForward, NcShootForwardCombo, NcShootWithoutMotion>();
}

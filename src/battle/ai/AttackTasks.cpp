#include <deque>

#include "base/device/OptionSaveData.h"
#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatus.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "battle/view/ShownGuide.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/core/Time.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "engine/physics/Collider.h"
#include "master/attack/MissileMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_MissileLogicType.h"

/// Keeps up the normal attack while the target stays in reach. On the player's side it also ends when no enemy has been
/// hurt for a while, so that the tree can look for a better place.
class NcAttackNormal : public NcAction {
public:
  float AddDistance = 1.5f;
  int32_t StopTimeMin = 0, StopTimeMax = 0;  ///< Milliseconds; without both there is no such end.
  float MinActionTime = 0;                   ///< Seconds before the reach counts.
  FIELDS(AddDistance, StopTimeMin, StopTimeMax, MinActionTime)

private:
  void OnExecute() override {
    auto target = FindTarget();
    if (!target) return EndAction();
    _curTimeForHitCheck = _curTimeActionTime = 0;
    Agent().LookAtDirect(target->GetNode().Position());
    Hold([this](bool on) {
      Animation().AttackNormal(on);
      if (auto hero = dynamic_cast<GoCharacterHero*>(&Agent())) hero->CheckDps(true);
    });
    if (Agent().MyTeam() == E_Team::Player) _isHitEnd = !OptionSaveData::Instance()->DisableAutoMove;

    UpdateTargetTime();
    Keep(Agent().Status()->OnUpdateAttackSpeed().Subscribe([this](int32_t) { UpdateTargetTime(); }));
    Keep(BattleManager::Instance()
             ->Util()
             ->GetTargetTeamManager(Agent().MyTeam())
             ->OnDamage()
             .Subscribe([this](auto&&...) { _curTimeForHitCheck = 0; }));
    if (StopTimeMin >= 1 && StopTimeMax >= 1)
      EndAfter(float(Random::Shared().Range(StopTimeMin, StopTimeMax)) * 0.001f);
  }

  void OnUpdate() override {
    if (Agent().IsDie()) return;
    const bool hadTarget = Agent().Target() && !Agent().Target()->IsDie();
    auto target = FindTarget();
    if (!target || (MinActionTime < _curTimeActionTime && IsOutOfReach(*target))) return EndAction();
    if (hadTarget) Agent().LookAtUpdate(target->GetNode().Position());

    _curTimeActionTime += TeamDelta();
    _curTimeForHitCheck += TeamDelta();
    if (_curTimeForHitCheck < _targetTime) return;
    _curTimeForHitCheck = 0;
    if (_isHitEnd) EndAction();
  }

  void UpdateTargetTime() {
    _targetTime = std::max(GlobalConfigMaster::GetFloat(E_GlobalConfig::NoHitAttackResetTimeMin),
                           100 / float(Agent().Status()->AtkSpeed()) * 1.5f);
  }

  bool IsOutOfReach(const GoCharacterBase& target) const {
    Vec3 own = Agent().Collider()->ClosestPoint(target.GetNode().Position());
    return Distance(own, target.Collider()->ClosestPoint(own)) > Agent().AttackRange() + AddDistance;
  }

  float _curTimeForHitCheck = 0, _curTimeActionTime = 0, _targetTime = 1;
  bool _isHitEnd = false;
};

/// One attack motion, in which the character follows its target until the moment of the shot.
class NcMotionAction : public NcAction {
public:
  int32_t AttackIndex = 1;
  float LookAtTime = 0, LookAtSpeed = 1;
  FIELDS(AttackIndex, LookAtTime, LookAtSpeed)

protected:
  /// Seconds after which a motion that never ends is given up.
  static constexpr float LongestMotion = 6;

  void Aim(const Handle<GoCharacterBase>& target, bool endsWithShot = false) {
    TurnTo(target, LookAtTime, LookAtSpeed);
    Keep(Animation().OnShootEvent().SubscribeOnce(this, [this, endsWithShot](auto&&...) {
      StopTurning();
      if (endsWithShot) EndAction();
    }));
  }

  Task<> UntilInControl() const {
    return Until([agent = Self()] { return !agent || !agent->IsCantControlState(); });
  }
};

/// An enemy's attack at its target with one of its skills.
class NcAttackForEnemy : public NcMotionAction {
public:
  int32_t SkillIndex = 1;
  float SpeedRate = 1, AttackRate = 1;
  bool EndToShootEvent = false;   ///< The tree goes on at the shot, while the motion plays out.
  bool IgnoreLocomotion = false;  ///< It goes on right after the motion.
  FIELDS(SkillIndex, SpeedRate, AttackRate, EndToShootEvent, IgnoreLocomotion)

private:
  void OnExecute() override { Play(AttackAsync()); }

  void OnUpdate() override {
    if (!FindTarget()) EndAction();
  }

  void OnStop() override {
    if (auto enemy = Enemy()) enemy->SetAttackSpeed(AttackIndex, 1);
  }

  Routine AttackAsync() {
    auto target = FindTarget();
    Handle<GoCharacterEnemy> enemy = Enemy();
    if (!target || !enemy) co_return;
    Animation().ClearLocomotionSpeed();
    Aim(target, EndToShootEvent);
    if (enemy->IsCantControlState()) co_await UntilInControl();

    enemy->SetAttackRateForAnimation(AttackRate);
    enemy->SetAttackSpeed(AttackIndex, SpeedRate);
    enemy->SetAttackSkill(SkillIndex, AttackRate);
    PlayBeside(MarkGround());
    if (EndToShootEvent) {
      enemy->AttackAsync(AttackIndex, target).Forget();
      co_await Delay(LongestMotion);
      co_return;
    }
    EndAfter(LongestMotion);
    co_await enemy->AttackAsync(AttackIndex, target);
    if (!IgnoreLocomotion) co_await Animation().AwaitState({"Locomotion"});
  }

  /// While it winds up for a blow around itself; from the shot on, the missile shows the same mark.
  Routine MarkGround() {
    auto skill = Agent().GetSkill(SkillIndex);
    if (!skill) co_return;
    _hasShot = false;
    Keep(Animation().OnShootEvent().SubscribeOnce(this, [this](auto&&...) { _hasShot = true; }));
    std::deque<ShownGuide<WarningAttackGuideGround>> marks;
    auto& guides = *BattleManager::Instance()->WaringGuide();
    for (auto& pattern : skill->Scripts()) {
      auto& missile = pattern->DataMissile;
      if (!missile || missile->MissileType() != E_MissileLogicType::DirectSelf) continue;
      const MissileMaster& row = *missile->Master();
      if (row.WarningTime <= 0 || row.WarningRange <= 0) continue;
      auto mark =
          co_await marks.emplace_back(guides.SpawnGround("GroundWarning", Position(), row.WarningRange)).Shown();
      if (mark) mark->Follow(&Agent().GetNode());
    }
    while (!marks.empty() && !_hasShot) co_await NextFrame();
  }

  bool _hasShot = false;
};

/// Holds the looping attack for some seconds; the animator enters that by itself, as beside an `NcAttackNormal`.
class NcAttackLoop : public NcAction {
public:
  int32_t SkillIndex = 1;
  float Time = 3, LookAtTime = 0;
  FIELDS(SkillIndex, Time, LookAtTime)

private:
  void OnExecute() override { Play(AttackAsync()); }

  Routine AttackAsync() {
    Agent().Stop();
    Agent().SetAttackSkill(SkillIndex, 1);
    TurnTo(Agent().Target(), LookAtTime);
    co_await Animation().AwaitState({"AttackLoop"});
    co_await DelaySeconds(Time);
    Animation().Idle();
    co_await Animation().AwaitState({"Idle", "Run"});
  }
};

/// A motion whose shot does something to a chosen character instead. Cut short before that, it does nothing.
class NcSupportAction : public NcMotionAction {
public:
  E_TargetForAI TargetTeam;
  FIELDS(TargetTeam)

protected:
  explicit NcSupportAction(E_TargetForAI targetTeam) : TargetTeam(targetTeam) {}
  virtual void Reserve(const Handle<GoCharacterBase>& target) = 0;
  void OnExecute() override { Play(AttackAsync()); }

private:
  Routine AttackAsync() {
    auto target = Choose(TargetTeam);
    if (!target) co_return;
    Aim(target);
    if (Agent().IsCantControlState()) co_await UntilInControl();
    Reserve(target);
    EndAfter(LongestMotion);
    co_await Agent().AttackAsync(AttackIndex, target);
  }
};

/// Heals somebody.
class NcHeal : public NcSupportAction {
public:
  NcHeal() : NcSupportAction(E_TargetForAI::MyTeamHero) {}
  int32_t HealRateInt = 100;  ///< Thousandths of the target's maximum.
  FIELDS(HealRateInt)

private:
  void Reserve(const Handle<GoCharacterBase>& target) override {
    Agent().ReserveHealByShootEvent(target, float(HealRateInt) * 0.001f);
  }
  void OnStop() override { Agent().ClearReserveHealByShootEvent(); }
};

/// Puts a timed effect on somebody.
class NcTimeEffect : public NcSupportAction {
public:
  NcTimeEffect() : NcSupportAction(E_TargetForAI::Player) {}
  std::string TimeEffect;  ///< Without a row of this key there isn't even a motion.
  FIELDS(TimeEffect)

private:
  void OnExecute() override {
    if (TimeEffect.empty() || !TimeEffectMaster::Get(TimeEffect)) return EndAction();
    NcSupportAction::OnExecute();
  }
  void Reserve(const Handle<GoCharacterBase>& target) override {
    Agent().ReserveTimeEffectByShootEvent(target, TimeEffect);
  }
  void OnStop() override { Agent().ClearReserveTimeEffectByShootEvent(); }
};

/// Raises an enemy's attack by a share for some seconds, in which it glows red. The tree goes on at once; runs stack.
class NcPowerUpAttackByTime : public NcAction {
public:
  float PowerUpRate = 1, Time = 5;
  FIELDS(PowerUpRate, Time)

private:
  void OnExecute() override {
    if (auto enemy = Enemy()) PowerUp(*enemy);
    EndAction();
  }

  void PowerUp(GoCharacterEnemy& enemy) const {
    Ref<CharacterStatus> status = enemy.Status();
    const int64_t amount = RoundEven64(PowerUpRate * float(status->Atk()));
    enemy.SetReinforceColorAnimation({1, 0, 0, 1});
    status->ApplyAttackUp(amount);
    enemy.LifeSubscriptions().Add(Timer(Time).Subscribe(&enemy, [&enemy, amount] {
      enemy.ResetReinforceColor();
      enemy.Status()->ApplyAttackUp(-amount);
    }));
  }
};

void AddAttackTasks(TypeRegistry& types) {
  types.Add<NcAttackNormal, NcAttackForEnemy, NcAttackLoop, NcHeal, NcTimeEffect, NcPowerUpAttackByTime>();
}

/*
 * Runs skills and special motions as actions. The loop and the special motion give their steps to
 * `Play`, so these stop with the run. The hero's action keeps its own routine instead, because a
 * cast may stop the very tree that began it; a flag tells that stop from all others.
 */
#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/CooltimeManager.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/SkillEnums.h"

/// Casts one or two of a hero's ready skills, drawn by chance. Those that are held are let go after a while. A cast
/// with a motion stops the hero's tree; the run outlasts that, and no other stop.
class NcActiveSkillForHeroAI : public NcAction {
public:
  float HoldTimeMin = 2, HoldTimeMax = 5, ComboDelay = 0.5f;
  FIELDS(HoldTimeMin, HoldTimeMax, ComboDelay)

private:
  using Skill = Ref<DataHeroActiveSkill>;

  GoCharacterHero* Hero() const { return dynamic_cast<GoCharacterHero*>(&Agent()); }

  void OnExecute() override {
    if (!Hero()) return EndAction();
    // The routine of an earlier run may still be going, since `OnStop` spares it when the cast
    // itself caused the stop.
    if (_casts) _casts->Stop();
    // Started outside `Play`, whose routines are stopped with the run. The number passed along
    // keeps a routine that outlasted its run from ending a later one.
    _casts = StartRoutine(CastAndEnd(RunNumber()));
  }

  void OnStop() override {
    auto hero = Hero();
    // The flag is up only during the call of `SkillAsync`, so a stop that comes then is the cast's
    // own doing and must not break it off.
    if (!hero || _isStartingCast) return;
    if (_casts) _casts->Stop();
    if (!hero->IsDie()) hero->ForceStopActiveSkill();
    hero->Idle();
  }

  Routine CastAndEnd(uint32_t run) {
    co_await AttackAsync(Hero());
    EndRun(run);
  }

  Task<> Cast(GoCharacterHero& hero, const Skill& skill) {
    _isStartingCast = true;
    Task<> cast = hero.SkillAsync(skill);
    _isStartingCast = false;
    return cast;
  }

  Routine AttackAsync(Handle<GoCharacterHero> hero) {
    // The upper bound is left out, so this gives 1 or 2.
    const int32_t count = Random::Shared().Range(1, 3);
    for (int32_t i = 0; i < count && !hero->IsDie() && !hero->IsCantControlState(); ++i) {
      Skill skill = Draw(*hero);
      if (!skill) co_return;
      if (skill->Category() == E_ActiveSkillCategory::Hold) {
        // The class's own `Hold`, which hides the one `NcAction` has for motions.
        co_await Hold(hero, skill);
      } else {
        co_await Cast(*hero, skill);
      }
      if (i < count - 1) co_await DelaySeconds(ComboDelay);
    }
  }

  /// Starts the cool-down of the first draw, also where that is a heal which isn't needed and gives way to another.
  static Skill Draw(GoCharacterHero& hero) {
    if (!hero.UsesSkills()) return nullptr;
    auto any = [](const List<Skill>& skills) { return skills[Random::Shared().Range(0, int32_t(skills.size()))]; };
    auto ready = hero.DataHero()->ActiveSkillForAI().Where([&](const Skill& skill) {
      return hero.StatusHero()->IsMana(skill) && hero.Cootime()->IsSkillReady(skill->Id());
    });
    // `any` takes an element without a check, so an empty list must not get there.
    if (ready.empty()) return nullptr;
    Skill drawn = any(ready);
    hero.Cootime()->Use(drawn->Id());
    // At a rate of 0.9 a drawn `HoldHeal` gives way to another ready skill, and is cast only if
    // there is none; at 0.7 it is kept.
    if (drawn->SkillType() != E_ActiveSkillType::HoldHeal || hero.Status()->GetHpInfo().Rate < 0.8f) return drawn;
    auto others = ready.Where([](const Skill& skill) { return skill->SkillType() != E_ActiveSkillType::HoldHeal; });
    return others.empty() ? drawn : any(others);
  }

  /// A cast that outlasts its release by half a second is broken off.
  Routine Hold(Handle<GoCharacterHero> hero, Skill skill) {
    const float seconds = Random::Shared().Range(HoldTimeMin, HoldTimeMax);
    // Lets the wait below end at the limit even if the cast's task isn't done by then. For 3
    // seconds drawn, the release comes at 3 and the limit at 3.5.
    Completion<> brokenOff;
    Subscription release = Timer(seconds).Subscribe(hero.get(), [=] { hero->ActiveSkillTouchUp(skill); });
    Subscription limit = Timer(seconds + 0.5f).Subscribe(hero.get(), [=] {
      hero->ForceStopActiveSkill();
      brokenOff.Set();
    });
    Task<> cast = Cast(*hero, skill);
    co_await Until([=] { return cast.IsDone() || brokenOff.IsDone(); });
  }

  Handle<Routine::State> _casts;
  bool _isStartingCast = false;
};

/// Holds the looping skill motion for a while; an enemy may fire a skill at intervals meanwhile.
class NcSkillLoop : public NcAction {
public:
  int32_t MotionIndex = 1;
  float TimeMin = 1, TimeMax = 2, LookAtTime = 0, LookAtSpeed = 1, AttackRate = 1;
  float ShootRepeatTime = 0;  ///< 0 leaves the shots to the motion.
  int32_t ShootIndex = 1;
  FIELDS(MotionIndex, TimeMin, TimeMax, LookAtTime, LookAtSpeed, AttackRate, ShootRepeatTime, ShootIndex)

private:
  void OnExecute() override { Play(AttackAsync()); }

  void OnStop() override {
    EndLoop();
    // Stands outside `EndLoop`, which returns early once the loop has ended, so the rate goes back
    // to 1 at every stop.
    Agent().SetAttackRateForAnimation(1);
  }

  Routine AttackAsync() {
    Agent().Stop();
    Hold([this](bool on) { Animation().SkillLoop(MotionIndex, on); });
    TurnTo(Agent().Target(), LookAtTime, LookAtSpeed);
    Agent().SetAttackRateForAnimation(AttackRate);
    if (RepeatsShots()) StartShooting();

    // Goes on after 2 seconds at the latest, so a start event that doesn't come can't hold up the
    // action. The random time counts from here.
    co_await WhenAny(Animation().OnEventSkillLoopStart().First(), Delay(2));
    co_await DelaySeconds(Random::Shared().Range(TimeMin, TimeMax));
    EndLoop();
    co_await Animation().AwaitState({"Locomotion"});
  }

  bool RepeatsShots() const { return ShootRepeatTime > 0 && Enemy(); }

  void StartShooting() {
    auto script = Agent().GetSkill(ShootIndex);
    // Script and damage are read once and serve all shots of the loop, while the target and the
    // positions are read anew for each shot.
    auto damage = Agent().GetDamageParam(AttackRate);
    // The shots come from the interval now, so the motion is left without a skill; `EndLoop` sets
    // skill 1 again.
    Agent().ClearAttackSkill();
    _shootDispose = Interval(ShootRepeatTime).Subscribe(this, [=, this](int64_t) {
      // Skips just this shot; the interval runs on.
      if (!Agent().Target() || Agent().IsCantControlState()) return;
      Node& target = Agent().Target()->GetNode();
      Vec3 from = Position() + BattleManager::DefalutShootPosUp;
      Agent()
          .MissileShooter()
          ->ShootAsync(from, Facing(), script, damage, 0, target.Position(), &target, nullptr)
          .Forget();
    });
  }

  void EndLoop() {
    // Reached both from the steps and from `OnStop`. The held motion marks a loop still to be
    // ended, so only the first call does the work, and a run stopped before the loop began does
    // none.
    if (!LetGo()) return;
    _shootDispose.Dispose();
    Animation().Idle();
    if (RepeatsShots()) Agent().SetAttackSkill(1, 1);
  }

  Subscription _shootDispose;
};

/// Plays a special motion to its end.
class NcSpecialAnimation : public NcAction {
public:
  int32_t Index = 1;
  FIELDS(Index)

private:
  void OnExecute() override { Play(CoAnimation()); }
  Routine CoAnimation() { co_await Animation().SpecialAnimationAsync(Index); }
};

void AddSkillTasks(TypeRegistry& types) { types.Add<NcActiveSkillForHeroAI, NcSkillLoop, NcSpecialAnimation>(); }

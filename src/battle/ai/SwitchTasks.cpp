#include "base/sound/SoundExtension.h"
#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterComponents.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleSound.h"
#include "battle/stage/gimmicks/GoChainCharacter.h"
#include "domain/data/character/DataCharacter.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "engine/core/Routine.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"
#include "engine/render/components/Volume.h"
#include "engine/scene/Layers.h"
#include "engine/trees/Blackboard.h"
#include "engine/trees/TreeRunner.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"

// What these tasks switch stays so until another run switches it back.

/// From now on hits, or damage over time, do nothing to it; a run with 0 ends that.
class NcIgnoreDamage : public NcAction {
public:
  bool IgnoreHitDamage = true, IgnoreDotDamage = true;
  FIELDS(IgnoreHitDamage, IgnoreDotDamage)

private:
  void OnExecute() override {
    Agent().Intake().SetIgnoreDotDamageByAI(IgnoreDotDamage);
    Agent().Intake().SetIgnoreHitDamageByAI(IgnoreHitDamage);
    EndAction();
  }
};

/// Whether an enemy hurts what it touches.
class NcSetBodyDamage : public NcAction {
public:
  bool Enable = true;
  float DamageRate = 1;
  int32_t KnockbackPower = 100;
  FIELDS(Enable, DamageRate, KnockbackPower)

private:
  void OnExecute() override {
    if (auto enemy = Enemy()) enemy->SetBodyDamage(Enable, DamageRate, KnockbackPower);
    EndAction();
  }
};

/// Shows or hides one of the parts that the figure's activator lists, counted from 1. Only showing can be delayed.
class NcActiveBodyObject : public NcAction {
public:
  bool Active = true;
  int32_t BodyObjectIndex = 1;
  float StartDelay = 0, AutoDeactiveTime = 0;
  FIELDS(Active, BodyObjectIndex, StartDelay, AutoDeactiveTime)

private:
  void OnExecute() override {
    for (auto& component : Agent().CharacterComponenets()) {
      if (auto activator = dynamic_cast<CharacterComponentObjectActivator*>(component.get())) {
        Switch(*activator, BodyObjectIndex - 1);
        break;
      }
    }
    EndAction();
  }

  void Switch(CharacterComponentObjectActivator& activator, int32_t index) const {
    if (!Active) {
      activator.Set(index, false);
    } else if (AutoDeactiveTime > 0) {
      activator.SetActiveWithAutoDeactive(index, AutoDeactiveTime, StartDelay);
    } else {
      activator.SetActive(index, true, StartDelay);
    }
  }
};

/// Chains an enemy to its nearest free fellow, or lets the chain go.
class NcChainCharacter : public NcAction {
public:
  bool Enable = false;
  FIELDS(Enable)

private:
  void OnExecute() override {
    if (auto skill = DataEnemySpecialSkill::TryCreate("ChainCharacterForAI")) {
      if (!Enable) {
        if (auto chain = Agent().CurrentChain()) chain->Release();
      } else if (Enemy() && !Agent().IsChained()) {
        EnemySpecialSkillHandler::Execute(skill, Enemy());
      }
    }
    EndAction();
  }
};

/// Plays the change to another phase of the animator, after which the character is out of sight and reach, or back.
class NcChangePhase : public NcAction {
public:
  int32_t PhaseIndex = 1;
  bool HideSetting = false;
  FIELDS(PhaseIndex, HideSetting)

private:
  void OnExecute() override { Play(CoPhase()); }

  // A tree that begins anew meanwhile, as by a taunt, leaves nobody untouchable, nor half sunk into the ground.
  void OnStop() override {
    if (Agent().IsDie()) return;
    if (!HideSetting) return Agent().CollisionActivate();
    if (Agent().IsActive()) Animation().SetPhase(0);
  }

  Routine CoPhase() {
    if (!HideSetting) Agent().SetHideSettingByAI(false);
    Animation().SetPhase(PhaseIndex);
    co_await Delay(0.5f);
    co_await Animation().AwaitState({"Idle"});
    if (!HideSetting) co_return;
    Agent().CollisionDeActivate();
    Agent().SetHideSettingByAI(true);
  }
};

/// Lets the character pass through enemies, or gives it back the layer that it had at first.
class NcPassEnemy : public NcAction {
public:
  bool Enable = true;
  FIELDS(Enable)

private:
  // The node that switches back first runs when another has switched already, so the blackboard keeps the layer.
  std::string OnInit() override {
    Blackboard& board = *Runner().Get<Blackboard>();
    const int32_t layer = Agent().GetNode().Layer();
    if (layer != PassingLayer() || Agent().Data()->MoveType() == E_MoveType::Fixed) board.Set("baseLayer", layer);
    _baseLayer = board.Get("baseLayer", layer);
    return "";
  }

  static int32_t PassingLayer() { return Layers::Index(Const::LAYER_EnemyFixed); }

  void OnExecute() override {
    Agent().GetNode().SetLayer(Enable ? PassingLayer() : _baseLayer);
    EndAction();
  }

  int32_t _baseLayer = 0;
};

/// A sound that is delayed, by seconds of the character's side, plays even where the tree has gone on.
class NcPlaySe : public NcAction {
public:
  float DelayTime = 0;
  SoundName SeName;
  float Volume = 1;
  FIELDS(DelayTime, SeName, Volume)

private:
  void OnExecute() override {
    if (SeName.empty()) return EndAction();
    StartRoutine(DelayPlay(RunNumber()));
  }

  Routine DelayPlay(uint32_t run) {
    float waited = 0;
    while (waited < DelayTime) {
      waited += TeamDelta();
      co_await NextFrame();
    }
    SoundExtension::PlayBattleSe(SeName, Volume);
    EndRun(run);
  }
};

/// Tunes how the pace of walking shows in the animation.
class NcCustomLocomotion : public NcAction {
public:
  float Multiply = 1, Add = 0;
  FIELDS(Multiply, Add)

private:
  void OnExecute() override {
    Animation().SetLocomotionCustom(Multiply, Add);
    EndAction();
  }
};

void AddSwitchTasks(TypeRegistry& types) {
  types.Add<NcIgnoreDamage, NcSetBodyDamage, NcActiveBodyObject, NcChainCharacter, NcChangePhase, NcPassEnemy, NcPlaySe,
            NcCustomLocomotion>();
}

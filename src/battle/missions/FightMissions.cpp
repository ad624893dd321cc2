/*
 * Makes the handler for each mission about fighting, stages, ascending and logging in, or null for
 * a mission of another sort. A handler's `Watch` subscribes to streams of the battle, its
 * managers, the hero or the user, and moves the mission's progress when they fire. Where progress
 * can be known beforehand, from a record or a setting, `Watch` credits that first, and some
 * missions then need no subscription.
 */
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/time/NTP.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missions/BossDeaths.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionKind.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "framework/time/TimeUtility.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"

// Missions about what happens on the field, and about the way up the normal ladder.
namespace {
class MissionHandlerMonsterKill : public MissionKind {
  void Watch() override {
    On(Fight().EnemyManager()->OnEnemyDieBefore(), [this](auto&) { CountHeld(); });
  }
};

class MissionHandlerMonsterCombo : public MissionKind {
  void Watch() override {
    On(Fight().OnMonsterCombo(), [this](int32_t combo) {
      // Progress is the highest combo and not a sum: from zero, combos of 12, 30 and 8 leave it at
      // 30.
      if (combo > Current()) Model()->Set(combo);
    });
  }
};

class MissionHandlerBossKill : public MissionKind {
  void Watch() override {
    On(Fight().EnemyManager()->OnEnemyDieBefore(), [this](auto& enemy) {
      if (IsLadderBoss(enemy)) CountHeld();
    });
  }
};

/// What the hero in play does, whoever that is by then.
class DeedMission : public MissionKind {
protected:
  // The stream is named by a pointer to member, so each start can take it from the hero then in
  // control. There must be one by that time, as it is used unchecked.
  void CountDeeds(Observable<>& (GoCharacterHero::*deed)()) {
    PlayerManager& squad = *Fight().PlayerManager();
    CountEach((*squad.ControlHero().*deed)());
    // The subscription above belongs to one hero. Without starting over, the deeds of the next one
    // would go unheard.
    On(squad.OnChangeHero(), [this](auto&) { Start(); });
  }
};

class MissionHandlerUseActiveSkill : public DeedMission {
  void Watch() override { CountDeeds(&GoCharacterHero::OnActiveSkill); }
};

class MissionHandlerUseDash : public DeedMission {
  void Watch() override { CountDeeds(&GoCharacterHero::OnDashStart); }
};

/// To switch something on; done at once where it is on already.
class SwitchMission : public MissionKind {
protected:
  void WatchSwitch(bool isOn, Observable<bool>& toggles) {
    if (isOn) return Reach(1);
    // The stream tells of switching off as well, which is no progress.
    On(toggles, [this](bool on) {
      if (on) Count();
    });
  }
};

class MissionHandlerAutoBoss : public SwitchMission {
  void Watch() override { WatchSwitch(App::FlashMemory()->AutoBattle, Fight().OnAutoBattleToggle()); }
};

class MissionHandlerAutoSkill : public SwitchMission {
  void Watch() override { WatchSwitch(Fight().ActiveSkills()->IsAutoSkill(), Fight().OnAutoSkillToggle()); }
};

class MissionHandlerPlayNormal : public MissionKind {
  void Watch() override {
    // Each stage that is won took a fight, also in the days when nobody counted them.
    if (Data().Category() == E_MissionCategory::Tally) RaiseTo(User().BestRecordStageTotal());
    // Counts when the fight begins, so a boss fight that is lost counts too. Normal stages without
    // a boss do not.
    On(Fight().OnGameStart(), [this, world = SceneWorld()] {
      if (world->WorldType() == E_WorldType::Normal && world->IsBossStage()) Count();
    });
  }
};

class MissionHandlerStageClearCount : public MissionKind {
  void Watch() override {
    On(Fight().OnBattleClear(), [this, world = SceneWorld()] {
      if (world->WorldType() == E_WorldType::Normal) Count();
    });
  }
};

class MissionHandlerStageClearTarget : public MissionKind {
  /// An overall number.
  virtual int32_t TargetStage() const { return Target(); }

  void Watch() override {
    // The record itself is passed on, not the target: with a target of 50 and a best stage of 73,
    // progress goes to 73 and nothing is subscribed.
    if (int32_t best = User().BestRecordStageTotal(); best >= TargetStage()) return Reach(best);
    On(Fight().OnBattleClear(), [this] {
      auto& world = *SceneWorld();
      // Stages short of the target move progress too, but only upwards: at 40, clearing stage 38
      // changes nothing and clearing 41 gives 41.
      if (world.WorldType() == E_WorldType::Normal && Current() < world.CurrentStage()) Reach(world.CurrentStage());
    });
  }
};

class MissionHandlerWorldClear : public MissionHandlerStageClearTarget {
  // Here the target is a world and the parameter a stage within it. Turned into an overall number,
  // they can be compared with the record as the base class does.
  int32_t TargetStage() const override { return DataWorld::GetStageCount(Target(), Param()); }
};

class MissionHandlerWorldClearCount : public MissionKind {
  void Watch() override {
    // What was won before the mission's turn came is hardly ever fought again.
    const int32_t won = User().GetBestStageByDifficulty(Data().Param3());
    // The record tells only how far the player has come at this difficulty, not how often a stage
    // was won, so it vouches for a single clear.
    if (won >= DataWorld::GetStageCount(Param(), Data().Param2())) RaiseTo(1);
    On(Fight().OnBattleClear(), [this, world = SceneWorld()] {
      if (world->WorldType() != E_WorldType::Normal) return;
      // World, stage and difficulty must all match; winning a later stage does not count here.
      if (world->World() == Param() && world->StageIndex() == Data().Param2() &&
          world->Difficulty() == Data().Param3()) {
        CountHeld();
      }
      // Runs after every clear on the normal ladder, whether or not it matched; only other world
      // types return before it.
      UpdateRepository();
    });
  }
};

class MissionHandlerAscend : public MissionKind {
  void Watch() override { CountEach(Fight().OnAscend()); }
};

class MissionHandlerAscendTarget : public MissionKind {
  void Watch() override {
    On(Fight().OnAscend(), [this](int32_t stage) {
      // The parameter is the lowest world that counts: with 3, ascending at a stage of world 3 or
      // 5 counts, and at one of world 2 it does not.
      if (DataWorld::GetStageToWorld(stage).World >= Param()) Count();
    });
  }
};

/// Keeps the date that has counted last in the mission's spare value.
class MissionHandlerLoginCount : public MissionKind {
  void Watch() override {
    On(Fight().OnGameStart(), [this] { Check(); });
    On(Fight().OnGameEnd(), [this] { Check(); });
    On(User().OnNewDay(), [this] { Check(); });  // whoever leaves the game open may see no battle begin that day
    if (IsActive()) Check();                     // a new week's mission begins in the midst of it
  }

  void Check() const {
    // Without a valid clock the day cannot be told, so nothing is counted or stored.
    if (!App::Ntp()->IsValid() || Model()->IsTimeOver(App::Ntp()->UtcNow())) return;
    const int32_t date = TimeUtility::GetTimeStringToInt(App::Ntp()->UtcNow());
    // Allows one count per date, which is why several events may call this freely: a game that
    // starts and ends on the same day counts once.
    if (date == Model()->ExtValue()) return;
    // Stored before counting, so that the model already holds the new date when `Count` acts on
    // it.
    Model()->SetExt(date);
    Count();
  }
};
}  // namespace

Ref<MissionHandler> MakeFightMissionHandler(E_Mission mission) {
  switch (mission) {
    case E_Mission::MonsterKill: return New<MissionHandlerMonsterKill>();
    case E_Mission::MonsterCombo: return New<MissionHandlerMonsterCombo>();
    case E_Mission::BossKill: return New<MissionHandlerBossKill>();
    case E_Mission::UseSkill: return New<MissionHandlerUseActiveSkill>();
    case E_Mission::UseDash: return New<MissionHandlerUseDash>();
    case E_Mission::AutoBattle: return New<MissionHandlerAutoBoss>();
    case E_Mission::AutoSkill: return New<MissionHandlerAutoSkill>();
    case E_Mission::PlayNormal: return New<MissionHandlerPlayNormal>();
    case E_Mission::StageClearCount: return New<MissionHandlerStageClearCount>();
    // Both missions measure the same thing, the highest stage cleared, and so share a class.
    case E_Mission::StageClearTarget:
    case E_Mission::StageClearTargetCount: return New<MissionHandlerStageClearTarget>();
    case E_Mission::WorldClear: return New<MissionHandlerWorldClear>();
    case E_Mission::WorldClearCount: return New<MissionHandlerWorldClearCount>();
    case E_Mission::Ascend: return New<MissionHandlerAscend>();
    case E_Mission::AscendTarget: return New<MissionHandlerAscendTarget>();
    case E_Mission::LoginCount: return New<MissionHandlerLoginCount>();
    default: return nullptr;
  }
}

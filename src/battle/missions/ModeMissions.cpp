/*
 * Turns play in dungeons, the challenge tower, the league, raids and rankings into mission
 * progress. The factory at the end picks a handler for the mission kind, and the handler's Watch
 * subscribes to battle events or to the raid and rank services. An event then passes a filter on
 * world, mode or key before it reaches the progress calls inherited from MissionKind. Places in a
 * ranking are also fetched on demand through CheckManual, and apart from the stage ranking that is
 * their sole source here.
 */
#include "base/App.h"
#include "battle/missions/MissionHandler.h"
#include "battle/missions/MissionKind.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/data/mission/DataMission.h"
#include "domain/data/social/DataRank.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/score/RankingUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Mission.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/stage/WorldMaster.h"

// Missions about dungeons, the league, raids and rankings.
namespace {
// World types without a case of their own fall back to Dungeon, so FarmingDungeon and Dungeon
// missions share one contents value.
E_Contents ContentsOfMode(E_WorldType type) {
  switch (type) {
    case E_WorldType::Defence: return E_Contents::DefenceDungeon;
    case E_WorldType::NoDieBoss: return E_Contents::NoDieBoss;
    case E_WorldType::Challenge: return E_Contents::Challenge;
    default: return E_Contents::Dungeon;
  }
}

/// A fast clear counts like a battle.
class MissionHandlerPlayDungeon : public MissionKind {
public:
  explicit MissionHandlerPlayDungeon(E_WorldType type) : MissionKind(ContentsOfMode(type)), _type(type) {}

private:
  void Watch() override {
    // The start event carries no world, so the scene's world is captured when Watch runs and lives
    // on in the callback. A fast clear brings its own world, which need not be the one in the
    // scene.
    On(Fight().OnGameStart(), [this, world = SceneWorld()] { CountEntry(*world); });
    On(Fight().OnFastClear(), [this](auto& world) { CountEntry(*world); });
  }

  void CountEntry(const DataWorld& world) const {
    if (world.WorldType() == _type) Count();
  }

  E_WorldType _type;
};
/// The mission's row names the type.
using MissionHandlerPlayWorldType = MissionHandlerPlayDungeon;

/// The target is both the dungeon's level and the number of clears.
class MissionHandlerFarmingDungeonClear : public MissionKind {
  void Watch() override {
    On(Fight().OnBattleClear(), [this, world = SceneWorld()] {
      if (world->WorldType() != E_WorldType::FarmingDungeon) return;
      // The level must match exactly. With a target of 3, a clear at Index 3 counts, while Index 2
      // or 4 adds nothing.
      if (world->Master()->Index == Target()) CountHeld();
      UpdateRepository();
    });
  }
};

class MissionHandlerChallengeTower : public MissionKind {
public:
  MissionHandlerChallengeTower() : MissionKind(E_Contents::Challenge) {}

private:
  void Watch() override {
    // A best result from earlier play can settle the mission at once, and then nothing is
    // subscribed. With a target of 20, a best of 25 reports 25 and returns, while a best of 15
    // goes on to wait for clears.
    if (int32_t best = User().GetLastChallenge(Param()); best >= Target()) return Reach(best);
    On(Fight().OnBattleClear(), [this, world = SceneWorld()] {
      // Param holds the challenge key, so a clear in a challenge with another key is ignored.
      if (world->WorldType() != E_WorldType::Challenge || world->GetChallengeKey() != Param()) return;
      // Progress is a highest level, not a count, and must not fall: at 12, a clear of 10 changes
      // nothing and a clear of 13 reports 13.
      if (Current() < world->Master()->Index) Reach(world->Master()->Index);
    });
  }
};

class MissionHandlerPlayLeague : public MissionKind {
public:
  MissionHandlerPlayLeague() : MissionKind(E_Contents::League) {}

private:
  void Watch() override {
    On(Fight().OnPlaySpecialMode(), [this](E_SpecialGameMode mode) {
      if (mode == E_SpecialGameMode::PVP) Count();
    });
  }
};

/// To open a part of the game. What is still closed, as by the server's date, holds up no quests.
class MissionHandlerLookAt : public MissionKind {
  void Watch() override {
    const E_Contents wanted = E_Contents(Param());
    // Reporting the full target completes the quest without a visit. Missions of other categories
    // skip this and wait for the event even while the contents are locked.
    if (Data().Category() == E_MissionCategory::Quest && !PlaySession::IsUnlock(wanted)) return Reach(Target());
    On(Fight().OnLookAt(), [this, wanted](E_Contents contents) {
      if (contents == wanted) Count();
    });
  }
};

class RaidMission : public MissionKind {
public:
  RaidMission() : MissionKind(E_Contents::Raid) {}
};

class MissionHandlerPlayRaid : public RaidMission {
  void Watch() override {
    On(Fight().OnGameStart(), [this, world = SceneWorld()] {
      if (world->WorldType() == E_WorldType::Raid) Count();
    });
  }
};

class MissionHandlerRaidCreate : public RaidMission {
  void Watch() override { CountEach(App::Raid()->OnRaidCreate()); }
};

class MissionHandlerRaidJoin : public RaidMission {
  void Watch() override { CountEach(App::Raid()->OnRaidJoin()); }
};

/// The count is the player's place; 0 for none.
class MissionHandlerRank : public MissionKind {
public:
  explicit MissionHandlerRank(E_Ranking rank) : _rank(rank) {}

  Task<> CheckManual() override {
    Ref<DataRank> row;
    if (_rank == E_Ranking::Stage) {
      row = App::Rank()->CurrentRankStage();
    } else {
      // The flag can be true for the NoDieBoss ranking alone, and there it takes a config value of
      // exactly 1.
      const bool isGlobal =
          _rank == E_Ranking::NoDieBoss && GlobalConfigMaster::GetInt(E_GlobalConfig::NoDieBossRankingMode) == 1;
      // Taken before the wait, so that the check after it is about the battle that asked and not
      // about whichever one is current by then.
      const Handle<BattleManager> battle = BattleManager::Instance();
      row = co_await New<RankingUseCase>()->GetMyRank(_rank, isGlobal);
      if (!battle) co_return;  // the next scene has a model of its own, which may be claimed by now
    }
    Reach(row ? row->Rank() : 0);
  }

private:
  void Watch() override {
    // Stage places arrive as events too. For the other rankings nothing is subscribed, and their
    // place changes only when CheckManual runs.
    if (_rank == E_Ranking::Stage) On(App::Rank()->OnStageRank(), [this](int32_t rank) { Reach(rank); });
  }

  E_Ranking _rank;
};
}  // namespace

// Returns null for a mission kind it doesn't know, so the caller has to check the result. The
// param is used here for PlayWorldType alone; handlers that need it later read Param() themselves.
Ref<MissionHandler> MakeModeMissionHandler(E_Mission mission, int32_t param) {
  switch (mission) {
    // Mind the names: PlayDungeon counts the FarmingDungeon type, and PlayDungeonGroup counts the
    // Dungeon type.
    case E_Mission::PlayDungeon: return New<MissionHandlerPlayDungeon>(E_WorldType::FarmingDungeon);
    case E_Mission::PlayDungeonGroup: return New<MissionHandlerPlayDungeon>(E_WorldType::Dungeon);
    case E_Mission::PlayChallenge: return New<MissionHandlerPlayDungeon>(E_WorldType::Challenge);
    case E_Mission::PlayDefence: return New<MissionHandlerPlayDungeon>(E_WorldType::Defence);
    case E_Mission::PlayNoDieBoss: return New<MissionHandlerPlayDungeon>(E_WorldType::NoDieBoss);
    case E_Mission::PlayWorldType: return New<MissionHandlerPlayWorldType>(E_WorldType(param));
    case E_Mission::FarmingDungeonClear: return New<MissionHandlerFarmingDungeonClear>();
    case E_Mission::ChallengeTowerClear: return New<MissionHandlerChallengeTower>();
    case E_Mission::PlayLeague: return New<MissionHandlerPlayLeague>();
    case E_Mission::LookAt: return New<MissionHandlerLookAt>();
    case E_Mission::PlayRaid: return New<MissionHandlerPlayRaid>();
    case E_Mission::RaidCreate: return New<MissionHandlerRaidCreate>();
    case E_Mission::RaidJoin: return New<MissionHandlerRaidJoin>();
    case E_Mission::RankStage: return New<MissionHandlerRank>(E_Ranking::Stage);
    case E_Mission::RankDefence: return New<MissionHandlerRank>(E_Ranking::Defence);
    case E_Mission::RankNoDieBoss: return New<MissionHandlerRank>(E_Ranking::NoDieBoss);
    default: return nullptr;
  }
}

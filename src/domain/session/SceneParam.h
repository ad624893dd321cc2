#pragma once
#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

class BattleEventCollector;
class BattleLogManager;
class DataDungeonBattle;
class DataHeroSkill;
class DataPvpBattleEntity;
class DataRaidBattleRoom;
class DataWorld;
class UserCharacterModel;
class UserDataModel;
struct BattleBreakSaveData;
struct DropInfo;
struct WorldMaster;

/// The panel that opens when the battle has started.
ENUM(E_StartPanel, None, Farming, Raid, Defence, NoDie, Challenge, Dungeon)

/// What whoever starts a battle hands to it. Each start makes a new one and fills it by one of the initialisers, which
/// have ended when they return.
class SceneParam : public Object {
public:
  SceneParam();

  // Who plays, as `PlaySession` names them.
  Ref<UserCharacterModel> CharacterModel;
  Ref<UserDataModel> UserModel;
  List<Ref<DataHeroSkill>> SelectHeroSkills;
  Ref<::DataWorld> DataWorld;
  Ref<DataPvpBattleEntity> PvpData;
  Ref<DataRaidBattleRoom> RaidData;
  int64_t StartTime = 0;  ///< Unix seconds.
  List<Ref<DropInfo>> PickItems;
  Ref<::BattleEventCollector> BattleEventCollector;  ///< Made by the battle, like the log.
  Ref<BattleLogManager> BattleLog;
  bool IsBossRushMode = false;
  int32_t AscendTime = 0;  ///< Seconds for the boss rush.
  bool IsLastLose = false;
  E_StartPanel StartPanel = E_StartPanel::None;
  bool BattleTimeAccelMode = false;
  Ref<BattleBreakSaveData> BreakSaveData;  ///< The interrupted boss battle to take up.
  Ref<DataDungeonBattle> DungeonBattle;

  /// Always the idle stage; `DataWorld::SetBossStage` makes it the boss's.
  Task<> InitializeNormalStageAsync(int32_t world, int32_t index, int32_t difficulty = 0,
                                    bool battleTimeAccelMode = false);
  /// The boss rush behind the latest ascension, as it stands.
  Task<> InitializeAscendAsync();
  // The other modes carry the player's place in the normal world with them.
  Task<> InitializeLeagueAsync(Ref<DataPvpBattleEntity> pvp);
  Task<> InitializeSpecialAsync(Ref<WorldMaster> master);
  Task<> InitializeDungeonAsync(Ref<WorldMaster> master, Ref<DataDungeonBattle> dataDungeonBattle);
  Task<> InitializeRaidAsync(Ref<DataRaidBattleRoom> raid);

private:
  void Begin(Ref<::DataWorld> world);
};

#pragma once
#include <array>
#include <string>

#include "engine/core/Ref.h"
#include "master/stage/WorldMaster.h"

enum class E_Localize : int32_t;
enum class E_WorldType : int32_t;
class DataDrop;
class DataDungeonBattle;
class DataEnemyReinforce;
class DataRaidBattleRoom;
class DataRewardGroup;
class DataStageRoomBase;
class DataStageRoomBattle;

/// A stage by its world and its number there, both from 1.
struct WorldStage {
  int32_t World = 1, StageIndex = 1;
  bool operator==(const WorldStage&) const = default;
};

/// Where a battle is fought: one stage of a world, with its pay, drops, music and room.
///
/// A world's stages come in blocks of ten, each with a row. The absolute number of a stage counts on through all
/// worlds.
class DataWorld : public Object {
public:
  /// A stage of the normal ladder. Throws `DataError` where the tables have no such block.
  DataWorld(int32_t world, int32_t stageIndex, int32_t difficult, bool isParkingStage);
  // The other modes. Their pay follows the player's progress, `lastWorld` and `lastStage`.
  DataWorld(Ref<WorldMaster> master, int32_t lastWorld, int32_t lastStage);
  DataWorld(Ref<WorldMaster> master, int32_t lastWorld, int32_t lastStage, Ref<DataDungeonBattle> dataDungeonBattle);
  DataWorld(Ref<WorldMaster> master, int32_t lastWorld, int32_t lastStage, const Ref<DataRaidBattleRoom>& raid);

  const Ref<WorldMaster>& Master() const { return _master; }
  E_WorldType WorldType() const { return _worldType; }
  int32_t World() const { return _master->World; }
  int32_t Difficulty() const { return _master->Difficulty; }
  /// The idle stage, which has no difficulty of its own, stands on the road that the player has chosen.
  int32_t DifficultyOfRoad() const;
  int32_t StageIndex() const { return _stageIndex; }
  /// The absolute number.
  int32_t CurrentStage() const { return GetStageCount(World(), _stageIndex); }
  const std::string& WorldName() const { return _worldName; }
  const std::string& Bgm() const { return _bgm; }
  const std::string& BgmBoss() const { return _bgmBoss; }
  const std::string& BgmParking() const { return _bgmParking; }
  bool IsFogEnable() const { return false; }
  const std::string& AssetName() const { return _assetName; }
  void SetAssetNameForDebug(std::string name) { _assetName = std::move(name); }

  int32_t BaseCoin() const { return _baseCoin; }
  int32_t BaseExp() const { return _baseExp; }
  int32_t ClearCoin() const { return _clearCoin; }
  int32_t ClearExp() const { return _clearExp; }
  int32_t ExpMin() const { return _master->ExpMin; }
  int32_t ExpMax() const { return _master->ExpMax; }
  int32_t NeedEnergy() const { return _master->NeedEnergy; }
  /// `BaseCoin` of a stage, for those who need nothing else of it.
  static int32_t GetBaseCoin(int32_t world, int32_t stageIndex);

  // Chances in thousandths.
  int32_t WorldDropProb() const { return _master->BaseTreasureProb; }
  int32_t CoinDropProb() const { return _master->TreasureCoinProb; }
  int32_t HealDropProb() const { return 0; }
  int32_t ReinforceProb() const { return _master->ReinforceProb; }
  const Ref<DataEnemyReinforce>& DataReinforce() const { return _dataReinforce; }

  // Each of these is null where the row names none.
  const Ref<DataDrop>& Drop() const { return _drop; }          ///< Of a boss that is not the last.
  const Ref<DataDrop>& LastDrop() const { return _lastDrop; }  ///< Of the last boss.
  const Ref<DataDrop>& OfflineDrop() const { return _offlineDrop; }
  const Ref<DataDrop>& ClearReward() const { return _clearReward; }
  /// By the third of the stage, from 0 to 1, in which it was lost.
  Ref<DataDrop> GetGameOverReward(float progress) const;
  /// A new one at each call.
  Ref<DataRewardGroup> FirstClearReward() const;
  const Ref<DataDungeonBattle>& DungeonBattle() const { return _dungeonBattle; }

  /// Null where no stage row fits.
  Ref<DataStageRoomBase> DataStage() const;
  const Ref<DataStageRoomBattle>& DataStageBattle() const { return _dataStage; }

  /// The idle stage, as against the boss stage of the same number. Each switch makes a new room.
  bool IsParkingStage() const { return _isParkingStage; }
  void SetParkingStage();
  void SetBossStage();
  bool IsBossStage() const;
  bool IsHideTopUI() const;
  bool IsUnlimitedBattle() const;
  bool IsNormalSurvivorStage() const;
  bool IsNormalStartWorld() const { return World() == 1 && _stageIndex == 1; }

  // Within this world.
  bool IsNextStage() const;
  bool IsLastStage() const;
  /// The scene of the next idle stage; this one's at the very end, empty where there is no room.
  std::string GetNextStagePrefab() const;
  /// 0 where the world belongs to no challenge.
  int32_t GetChallengeKey() const { return GetChallengeKey(_master); }
  static int32_t GetChallengeKey(const Ref<WorldMaster>& worldMaster);

  /// How many stages a world has, all worlds up to it, and the whole road.
  static int32_t GetStageCount(int32_t world);
  static int32_t GetStageTotalCount(int32_t world);
  static int32_t GetStageTotalCount();
  /// Hard begins with the last three worlds: who opens it is far too strong for the others.
  static int32_t StagesBeforeHard();
  /// To the absolute number and back. One beyond the end lands in the last block.
  static int32_t GetStageCount(int32_t world, int32_t stage) { return GetStageTotalCount(world - 1) + stage; }
  static WorldStage GetStageToWorld(int32_t stage);
  /// The text with the world for {0} and the stage for {1}, which tells any difficulty beyond the normal one.
  static std::string GetStageText(int32_t world, int32_t index, E_Localize localizeKey, int32_t difficulty = 0);
  static std::string GetStageText(int32_t stageCount, E_Localize localizeKey);
  /// Forgets the counts; that also happens by itself when the tables are read anew.
  static void ClearStageCount();
  /// Whether the stages of the normal world follow each other inside one scene.
  static bool IsSameSceneMode();

private:
  static constexpr int32_t BlockSize = 10;
  static int32_t BlockOf(int32_t stageIndex) { return (stageIndex + BlockSize - 1) / BlockSize; }
  /// The first row of that block, at any difficulty.
  static Ref<WorldMaster> FindBlock(int32_t world, int32_t index);

  bool IsLeague() const;
  void InitCommon(Ref<WorldMaster> row, int32_t index);
  void InitMusic();
  std::string MakeWorldName() const;
  void InitLevelDesign(int32_t world, int32_t index, int32_t difficulty);

  Ref<DataStageRoomBattle> CreateNormalStage(bool isParkingStage) const;
  Ref<DataStageRoomBattle> CreateLeagueStage(int32_t lastWorld, int32_t lastIndex) const;
  Ref<DataStageRoomBattle> CreateSpecialStage(int32_t levelMin, int32_t levelMax) const;
  Ref<DataStageRoomBattle> CreateRaidStage(const DataRaidBattleRoom& raid, int32_t lastWorld, int32_t lastStage) const;

  Ref<WorldMaster> _master;
  E_WorldType _worldType{};
  int32_t _stageIndex = 0;
  bool _isParkingStage = false;
  int32_t _baseCoin = 0, _baseExp = 0, _clearCoin = 0, _clearExp = 0;
  std::string _worldName, _assetName, _bgm, _bgmBoss, _bgmParking;
  Ref<DataEnemyReinforce> _dataReinforce;
  Ref<DataStageRoomBattle> _dataStage;
  Ref<DataDungeonBattle> _dungeonBattle;
  Ref<DataDrop> _drop, _lastDrop, _offlineDrop, _clearReward;
  std::array<Ref<DataDrop>, 3> _gameOverRewards;
};

/*
 * Builds a stage from its world row and works out what it pays. Each constructor runs the same
 * three steps: InitCommon takes over the row, InitLevelDesign sets the pay, and a Create method
 * makes the room. The order matters, because the later steps read the row, the stage number and
 * the world type that InitCommon has stored. Switching between the idle and the boss stage repeats
 * only the last two steps, so name, music and drops stay as they were.
 */
#include "domain/data/world/DataWorld.h"

#include <algorithm>
#include <cmath>

#include "base/App.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/data/DataError.h"
#include "master/ProjectUtil.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_UnionTable.h"
#include "master/define/StageEnums.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/text/Localize.h"

namespace {
int32_t ValueAtStage(E_UnionTable table, int32_t stage) { return App::LevelTable()->Get(table)->GetLevel(stage); }

struct ClearTables {
  E_UnionTable Exp, Coin;
};

// Any difficulty other than 1 and 2 is paid from the normal tables.
ClearTables ClearTablesOf(int32_t difficulty) {
  switch (difficulty) {
    case 1: return {E_UnionTable::StageClearExpHard, E_UnionTable::StageClearCoinHard};
    case 2: return {E_UnionTable::StageClearExpVeryHard, E_UnionTable::StageClearCoinVeryHard};
    default: return {E_UnionTable::StageClearExp, E_UnionTable::StageClearCoin};
  }
}
}  // namespace

DataWorld::DataWorld(int32_t world, int32_t stageIndex, int32_t difficult, bool isParkingStage)
    : _isParkingStage(isParkingStage) {
  // The row must fit the block and the exact difficulty. Stages 1 to 10 belong to block 1, and
  // stage 11 gives (11 + 9) / 10 = 2.
  auto row = WorldMaster::By<&WorldMaster::World>(world).Find(
      [&](auto& block) { return block->Index == BlockOf(stageIndex) && block->Difficulty == difficult; });
  if (!row) throw DataError(Format("there is no stage {0}-{1} of difficulty {2}", world, stageIndex, difficult));
  InitCommon(row, stageIndex);
  InitLevelDesign(world, stageIndex, difficult);
  _dataStage = CreateNormalStage(isParkingStage);
}

// The room is picked from the row's own world, while lastWorld and lastStage only set the pay and,
// in a league, the level of the monsters. The stage number is fixed at 1.
DataWorld::DataWorld(Ref<WorldMaster> master, int32_t lastWorld, int32_t lastStage) {
  InitCommon(std::move(master), 1);
  InitLevelDesign(lastWorld, lastStage, 0);
  _dataStage = IsLeague() ? CreateLeagueStage(lastWorld, lastStage) : CreateSpecialStage(0, 0);
}

// _dungeonBattle is set before the body runs because InitCommon makes the world name, which needs
// the dungeon's group key. The level's index serves as the stage number.
DataWorld::DataWorld(Ref<WorldMaster> master, int32_t lastWorld, int32_t lastStage,
                     Ref<DataDungeonBattle> dataDungeonBattle)
    : _dungeonBattle(std::move(dataDungeonBattle)) {
  const DungeonBattleMaster& level = *_dungeonBattle->Master();
  InitCommon(std::move(master), level.Index);
  InitLevelDesign(lastWorld, lastStage, 0);
  _dataStage =
      IsLeague() ? CreateLeagueStage(lastWorld, lastStage) : CreateSpecialStage(level.LevelMin, level.LevelMax);
}

DataWorld::DataWorld(Ref<WorldMaster> master, int32_t lastWorld, int32_t lastStage,
                     const Ref<DataRaidBattleRoom>& raid) {
  InitCommon(std::move(master), 1);
  InitLevelDesign(lastWorld, lastStage, 0);
  _dataStage = IsLeague() ? CreateLeagueStage(lastWorld, lastStage) : CreateRaidStage(*raid, lastWorld, lastStage);
}

// The type is parsed before the name is made, since MakeWorldName chooses the text by it. The name
// also needs _master and _stageIndex, so both are stored first.
void DataWorld::InitCommon(Ref<WorldMaster> row, int32_t index) {
  _master = std::move(row);
  _stageIndex = index;
  _dataReinforce = New<DataEnemyReinforce>(_master->ReinforceId, 0);
  InitMusic();
  _drop = DataDrop::TryCreate(_master->DropGroupKey);
  _lastDrop = DataDrop::TryCreate(_master->LastDropGroupKey);
  _offlineDrop = DataDrop::TryCreate(_master->OfflineDrop);
  _clearReward = DataDrop::TryCreate(_master->ClearReward);
  _gameOverRewards = {DataDrop::TryCreate(_master->GameOverReward1), DataDrop::TryCreate(_master->GameOverReward2),
                      DataDrop::TryCreate(_master->GameOverReward3)};
  _worldType = ParseEnum<E_WorldType>(_master->WorldType);
  _worldName = MakeWorldName();
}

// The row lists up to three tracks, split by a slash: stage, boss and idle stage. With "a/b" the
// idle stage takes the global default; with "a" alone the boss falls back as well.
void DataWorld::InitMusic() {
  auto names = ProjectUtil::GetStringToSplitValue(_master->Bgm, '/');
  _bgm = names.empty() ? _master->Bgm : names[0];
  _bgmBoss = names.size() >= 2 ? names[1] : "bgm_boss";
  _bgmParking = names.size() >= 3 ? names[2] : GlobalConfigMaster::GetString(E_GlobalConfig::BgmParkingStage);
}

std::string DataWorld::MakeWorldName() const {
  switch (_worldType) {
    case E_WorldType::Challenge:
      // A challenge shows the index of its row, not the stage number.
      return Localize::WithArgs(Localize::Get(Format("ChallengeBattleStageFormat_{0}", GetChallengeKey())),
                                _master->Index);
    case E_WorldType::Dungeon: {
      int32_t dungeon = _dungeonBattle ? _dungeonBattle->GroupKey() : 0;
      return Localize::WithArgs(Localize::Get(Format("DungeonStageFormat_{0}", dungeon)), _stageIndex);
    }
    case E_WorldType::Normal:
      // Normal difficulty has no text of its own here and leaves the switch for the general one
      // below.
      if (Difficulty() == 0) break;
      return Localize::GetWithArgs(E_Localize::SurvivorWorldTextFormatWithDifficulty, World(), _stageIndex,
                                   Localize::Get(Format("WorldDifficulty_{0}", Difficulty())));
    default: break;
  }
  return Localize::WithArgs(Localize::Get("World_" + ToText(_worldType)), World(), _stageIndex);
}

int32_t DataWorld::GetBaseCoin(int32_t world, int32_t stageIndex) {
  return ValueAtStage(E_UnionTable::WorldCoin, GetStageCount(world, stageIndex));
}

// Base pay hangs on the absolute stage number alone. If world 1 has 50 stages, stage 3 of world 2
// reads the tables at 53. Needs _worldType, which decides how the clear pay is found.
void DataWorld::InitLevelDesign(int32_t world, int32_t index, int32_t difficulty) {
  int32_t stage = GetStageCount(world, index);
  _baseCoin = GetBaseCoin(world, index);
  _baseExp = ValueAtStage(E_UnionTable::WorldExp, stage);

  if (_worldType == E_WorldType::Normal) {
    ClearTables tables = ClearTablesOf(difficulty);
    _clearExp = ValueAtStage(tables.Exp, stage);
    _clearCoin = ValueAtStage(tables.Coin, stage);
    return;
  }
  // Outside the normal world the clear pay is drawn at random between the row's limits, anew at
  // each run of this method. A coin world pays it as coin and the others as experience, so one of
  // the two is 0.
  int32_t pay = Random::Shared().Range(ExpMin(), ExpMax());
  _clearCoin = _worldType == E_WorldType::Coin ? pay : 0;
  _clearExp = _worldType == E_WorldType::Coin ? 0 : pay;
}

Ref<DataDrop> DataWorld::GetGameOverReward(float progress) const {
  auto count = int32_t(_gameOverRewards.size());
  // Progress 0.5 divided by a third is 1.5, which picks index 1. Progress 1 would give 3, one past
  // the end, so the clamp brings it back to the last reward. The chosen entry may be null.
  int32_t third = ToInt32(std::floor(progress / (1.0f / float(count))));
  return _gameOverRewards[size_t(std::clamp(third, 0, count - 1))];
}

Ref<DataRewardGroup> DataWorld::FirstClearReward() const {
  return _master->FirstClearReward == 0 ? nullptr : New<DataRewardGroup>(_master->FirstClearReward);
}

// Stands here and not in the header because turning the room into its base needs the full class,
// which the header only declares.
Ref<DataStageRoomBase> DataWorld::DataStage() const { return _dataStage; }

// The clear pay comes from the normal tables, whatever the row's difficulty. The flag and the room
// have to change together, since IsBossStage reads the flag.
void DataWorld::SetParkingStage() {
  _isParkingStage = true;
  InitLevelDesign(World(), _stageIndex, 0);
  _dataStage = CreateNormalStage(true);
}

// Undoes SetParkingStage: the clear pay follows the row's difficulty again.
void DataWorld::SetBossStage() {
  _isParkingStage = false;
  InitLevelDesign(World(), _stageIndex, Difficulty());
  _dataStage = CreateNormalStage(false);
}

bool DataWorld::IsLeague() const { return _worldType == E_WorldType::League; }
bool DataWorld::IsNormalSurvivorStage() const { return _worldType == E_WorldType::Normal && !_isParkingStage; }

bool DataWorld::IsBossStage() const {
  switch (_worldType) {
    case E_WorldType::Normal: return !_isParkingStage;
    // A raid is a boss stage where its room sets no number of kills to reach, so the answer
    // depends on the room and not on the type alone.
    case E_WorldType::Raid: return _stageIndex == 0 || !_dataStage->HasKillTarget();
    case E_WorldType::FarmingDungeon:
    case E_WorldType::NoDieBoss:
    case E_WorldType::Challenge:
    case E_WorldType::Dungeon: return true;
    default: return false;
  }
}

// Raid is named apart from IsBossStage because a raid with a kill target is no boss stage but
// hides the bar too.
bool DataWorld::IsHideTopUI() const {
  return _worldType == E_WorldType::Raid || _worldType == E_WorldType::Defence || IsBossStage();
}

bool DataWorld::IsUnlimitedBattle() const {
  return _worldType == E_WorldType::Defence || _worldType == E_WorldType::NoDieBoss;
}

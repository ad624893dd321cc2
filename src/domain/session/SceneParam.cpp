#include "domain/session/SceneParam.h"

#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "framework/time/UnixTime.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/WorldMaster.h"

SceneParam::SceneParam() : CharacterModel(PlaySession::CurrentHero()), UserModel(PlaySession::CurrentUser()) {}

Task<> SceneParam::InitializeNormalStageAsync(int32_t world, int32_t index, int32_t difficulty,
                                              List<Ref<DataRewardItem>> ascendRewards, int32_t ascendLastStageBefore,
                                              bool battleTimeAccelMode) {
  Begin(New<::DataWorld>(world, index, difficulty, true));
  AscendRewards = ascendRewards;
  AscendLastStageBefore = ascendLastStageBefore;
  IsBossRushMode = false;
  BattleTimeAccelMode = battleTimeAccelMode;
  co_return;
}

Task<> SceneParam::InitializeAscendAsync(List<Ref<DataRewardItem>> rewards, int32_t lastWorld, int32_t lastStage,
                                         int64_t oldLastAscendTime, int32_t beforeLastAscendStage) {
  Begin(AscendUseCase::GetAscendStageData(lastWorld, lastStage));
  AscendRewards = rewards;
  AscendLastStageBefore = beforeLastAscendStage;
  AscendLastStage = ::DataWorld::GetStageCount(lastWorld, lastStage);
  AscendTime = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendBossTime);
  DataWorld->SetBossStage();
  IsBossRushMode = true;
  co_return;
}

Task<> SceneParam::InitializeLeagueAsync(Ref<DataPvpBattleEntity> pvp) {
  PvpData = pvp;
  co_await InitializeSpecialAsync(WorldMaster::By<&WorldMaster::WorldType>("League").First());
}

Task<> SceneParam::InitializeSpecialAsync(Ref<WorldMaster> master) {
  Begin(New<::DataWorld>(master, UserModel->LastWorld(), UserModel->LastStageIndex()));
  co_return;
}

Task<> SceneParam::InitializeDungeonAsync(Ref<WorldMaster> master, Ref<DataDungeonBattle> dataDungeonBattle) {
  DungeonBattle = dataDungeonBattle;
  Begin(New<::DataWorld>(master, UserModel->LastWorld(), UserModel->LastStageIndex(), dataDungeonBattle));
  co_return;
}

Task<> SceneParam::InitializeRaidAsync(Ref<DataRaidBattleRoom> raid) {
  auto master = WorldMaster::By<&WorldMaster::World>(raid->World()).First();
  RaidData = raid;
  Begin(New<::DataWorld>(master, UserModel->LastWorld(), UserModel->LastStageIndex(), raid));
  co_return;
}

void SceneParam::Begin(Ref<::DataWorld> world) {
  DataWorld = std::move(world);
  StartTime = UnixTime::Now();
}

#include "domain/session/SceneParam.h"

#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/AscendUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "framework/time/UnixTime.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/stage/WorldMaster.h"

Task<> SceneParam::InitializeNormalStageAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter,
                                              int32_t world, int32_t index, int32_t difficulty,
                                              List<Ref<DataRewardItem>> ascendRewards, int32_t ascendLastStageBefore,
                                              bool battleTimeAccelMode) {
  Begin(userModel, userCharacter, New<::DataWorld>(world, index, difficulty, true));
  AscendRewards = ascendRewards;
  AscendLastStageBefore = ascendLastStageBefore;
  IsBossRushMode = false;
  BattleTimeAccelMode = battleTimeAccelMode;
  co_return;
}

Task<> SceneParam::InitializeAscendAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter,
                                         List<Ref<DataRewardItem>> rewards, int32_t lastWorld, int32_t lastStage,
                                         int64_t oldLastAscendTime, int32_t beforeLastAscendStage) {
  Begin(userModel, userCharacter, AscendUseCase::GetAscendStageData(lastWorld, lastStage));
  AscendRewards = rewards;
  AscendLastStageBefore = beforeLastAscendStage;
  AscendLastStage = ::DataWorld::GetStageCount(lastWorld, lastStage);
  AscendTime = GlobalConfigMaster::GetInt(E_GlobalConfig::AscendBossTime, 60);
  DataWorld->SetBossStage();
  IsBossRushMode = true;
  co_return;
}

Task<> SceneParam::InitializeLeagueAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter,
                                         Ref<DataPvpBattleEntity> pvp) {
  PvpData = pvp;
  co_await InitializeSpecialAsync(userModel, userCharacter, WorldMaster::By<&WorldMaster::WorldType>("League").First());
}

Task<> SceneParam::InitializeSpecialAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter,
                                          Ref<WorldMaster> master) {
  Begin(userModel, userCharacter, New<::DataWorld>(master, userModel->LastWorld(), userModel->LastStageIndex()));
  co_return;
}

Task<> SceneParam::InitializeDungeonAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter,
                                          Ref<WorldMaster> master, Ref<DataDungeonBattle> dataDungeonBattle) {
  DungeonBattle = dataDungeonBattle;
  Begin(userModel, userCharacter,
        New<::DataWorld>(master, userModel->LastWorld(), userModel->LastStageIndex(), dataDungeonBattle));
  co_return;
}

Task<> SceneParam::InitializeRaidAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter,
                                       Ref<DataRaidBattleRoom> raid) {
  auto master = WorldMaster::By<&WorldMaster::World>(raid->World()).First();
  RaidData = raid;
  Begin(userModel, userCharacter, New<::DataWorld>(master, userModel->LastWorld(), userModel->LastStageIndex(), raid));
  co_return;
}

void SceneParam::Begin(Ref<UserDataModel> userModel, Ref<UserCharacterModel> userCharacter, Ref<::DataWorld> world) {
  UserModel = std::move(userModel);
  CharacterModel = std::move(userCharacter);
  DataWorld = std::move(world);
  StartTime = UnixTime::Now();
}

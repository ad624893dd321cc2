/*
 * Prepares what a new battle needs to know about its stage and player. The constructor takes hero
 * and user from `PlaySession`; after it, one of the initialisers builds the `DataWorld` for its
 * mode and passes it to `Begin`, which stores it and stamps the start. Extra data of a mode, such
 * as `RaidData` or `AscendTime`, is set beside it.
 */
#include "domain/session/SceneParam.h"

#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/OpenAscension.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "framework/time/UnixTime.h"
#include "master/stage/WorldMaster.h"

SceneParam::SceneParam() : CharacterModel(PlaySession::CurrentHero()), UserModel(PlaySession::CurrentUser()) {}

Task<> SceneParam::InitializeNormalStageAsync(int32_t world, int32_t index, int32_t difficulty,
                                              bool battleTimeAccelMode) {
  Begin(New<::DataWorld>(world, index, difficulty, true));
  BattleTimeAccelMode = battleTimeAccelMode;
  co_return;
}

Task<> SceneParam::InitializeAscendAsync() {
  Begin(New<::DataWorld>(UserModel->LastWorld(), UserModel->LastStageIndex(), 0, false));
  // `AscendTime` is a copy of the time left at this moment; it doesn't count down with the
  // ascension.
  AscendTime = OpenAscension::Find().TimeLeft;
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
  // The raid knows its world number, and the first table row with that number becomes the stage,
  // so `raid` must not be null.
  auto master = WorldMaster::By<&WorldMaster::World>(raid->World()).First();
  RaidData = raid;
  Begin(New<::DataWorld>(master, UserModel->LastWorld(), UserModel->LastStageIndex(), raid));
  co_return;
}

void SceneParam::Begin(Ref<::DataWorld> world) {
  DataWorld = std::move(world);
  StartTime = UnixTime::Now();
}

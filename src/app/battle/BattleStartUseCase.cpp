#include "app/battle/BattleStartUseCase.h"

#include "app/battle/ScBattlePresenter.h"
#include "app/flow/BattleFlow.h"
#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleBreakEventHandler.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "framework/fader/ScreenFader.h"
#include "framework/scene/SceneManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TipType.h"
#include "master/define/StageEnums.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/stage/WorldMaster.h"

namespace {

Ref<WorldMaster> FirstRowOfWorld(int32_t world) {
  return WorldMaster::GetList().Find([&](auto& row) { return row->World == world; });
}

std::optional<E_TipType> TipFor(const SceneParam& param, bool isLaunchStart) {
  if (param.DataWorld->WorldType() == E_WorldType::League) return E_TipType::League;
  if (param.DataWorld->WorldType() == E_WorldType::Raid) return E_TipType::Raid;
  if (!isLaunchStart) return {};
  return param.UserModel->BestRecordStageTotal() > 1 ? E_TipType::Common : E_TipType::First;
}

}  // namespace

Task<> BattleStartUseCase::BattleStartAsync(bool isLaunchStart, List<Ref<DataRewardItem>> ascendRewards,
                                            int32_t ascendLastStageBefore, bool isLastLose, E_StartPanel startPanel) {
  if (auto rush = isLaunchStart ? co_await Ascension::BrokenOffRushAsync() : nullptr) {
    co_await SceneMoveAsync(rush, true);
    co_return co_await App::ScreenFader()->FadeOut();
  }
  auto param = New<SceneParam>();
  param->IsLastLose = isLastLose;
  param->StartPanel = startPanel;
  co_await param->InitializeNormalStageAsync(param->UserModel->LastWorld(), param->UserModel->LastStageIndex(), 0,
                                             ascendRewards, ascendLastStageBefore);
  if (isLaunchStart && param->DataWorld->IsBossStage()) param->DataWorld->SetParkingStage();
  co_await SceneMoveAsync(param, isLaunchStart);
}

Task<> BattleStartUseCase::BattleNormalStartAsync(int32_t world, int32_t index) {
  auto param = New<SceneParam>();
  co_await param->InitializeNormalStageAsync(world, index);
  New<BattleBreakUseCase>()->Create(*param->DataWorld);
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BossBattleStartAsync(int32_t world, int32_t index, int32_t difficulty,
                                                bool battleTimeAccelMode) {
  auto param = New<SceneParam>();
  co_await param->InitializeNormalStageAsync(world, index, difficulty, nullptr, 0, battleTimeAccelMode);
  param->DataWorld->SetBossStage();
  New<BattleBreakUseCase>()->Create(*param->DataWorld);
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BossBattleStartAsync(Ref<BattleBreakSaveData> data) {
  auto param = New<SceneParam>();
  param->CharacterModel->DataCharacter()->SetRemainHpForNextStage(std::max<int64_t>(1, data->HeroStatus->RemainHp));
  co_await param->InitializeNormalStageAsync(data->World, data->Index, data->Difficulty);
  param->DataWorld->SetBossStage();
  param->BreakSaveData = data;
  param->BattleTimeAccelMode = data->BattleTimeAccel == 1;
  New<UserLogUseCase>()->Log(E_LogEvent::BattleStartBreak, data->GetLogEx());
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BattleStartAsync(Ref<DataPvpBattleEntity> pvp) {
  auto param = New<SceneParam>();
  co_await param->InitializeLeagueAsync(pvp);
  New<UserLogUseCase>()->Log(E_LogEvent::PvpStart, {pvp->Difficulty(), pvp->Rank()});
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BattleStartAsync(int32_t specialWorld) {
  auto param = New<SceneParam>();
  co_await param->InitializeSpecialAsync(FirstRowOfWorld(specialWorld));
  New<UserLogUseCase>()->Log(E_LogEvent::BattleStartSpecial, {specialWorld});
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BattleStartDungeonAsync(Ref<DataDungeonBattle> dataDungeonBattle) {
  const int32_t world = dataDungeonBattle->Master()->WorldKey;
  auto param = New<SceneParam>();
  co_await param->InitializeDungeonAsync(FirstRowOfWorld(world), dataDungeonBattle);
  New<UserLogUseCase>()->Log(E_LogEvent::BattleStartSpecial, {world});
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::RaidStartAsync(Ref<DataRaidBattleRoom> room) {
  auto param = New<SceneParam>();
  co_await param->InitializeRaidAsync(room);
  New<UserLogUseCase>()->Log(E_LogEvent::RaidStart, {room->World(), room->StageIndex(), room->Index()});
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::SceneMoveAsync(Ref<SceneParam> sceneParam, bool isLaunchStart) {
  New<RepositoryStoreLocal>()->UpdateWithSave();
  if (auto tip = TipFor(*sceneParam, isLaunchStart)) App::ScreenFader()->SetTip(*tip);
  const Handle<BattleFlow> before = BattleFlow::Current();
  const bool comesFromBattle = bool(before);
  co_await App::ScreenFader()->FadeIn();
  if (comesFromBattle && (!before || before->Battle()->Phase() == BattlePhase::Left))
    co_return;  // the player was sent to the title meanwhile
  co_await LoadSceneAsync(sceneParam);
}

Task<> BattleStartUseCase::LoadSceneAsync(Ref<SceneParam> sceneParam) {
  const std::string sceneFile = sceneParam->IsBossRushMode
                                    ? GlobalConfigMaster::GetString(E_GlobalConfig::AscendBattleStagePrefab)
                                    : sceneParam->DataWorld->DataStageBattle()->StagePrefab();
  SceneManager::Initializer<ScBattlePresenter> handOver = [=](Handle<ScBattlePresenter> presenter) {
    return presenter->InitializeAsync(sceneParam, sceneFile);
  };
  std::exception_ptr failure;
  try {
    co_await (sceneFile.contains('/') ? SceneManager::LoadSceneByContentBundleAsync("Scene/" + sceneFile, handOver)
                                      : SceneManager::LoadSceneAsync(sceneFile, handOver));
    co_return;
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  SceneMove::ToTitle();  // rather than stay behind the cover; its download may mend what is missing
  std::rethrow_exception(failure);
}

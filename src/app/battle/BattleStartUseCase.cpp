/*
 * Turns each way of starting a battle into a filled SceneParam and one shared change of scene. A
 * start creates the param, initializes it for its mode, adds the log entry or break record that
 * the mode has, and ends in SceneMoveAsync. That one saves, covers the screen, takes leave of the
 * old battle and lets LoadSceneAsync hand the param to the new scene's presenter. DataWorld is
 * read only after the param has been initialized.
 */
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
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/OpenAscension.h"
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

// League and raid have their own tip at any time; other modes show one only at launch. A best
// record of 1 still gives First, 2 gives Common. Without a value the fader's tip is left as it is.
std::optional<E_TipType> TipFor(const SceneParam& param, bool isLaunchStart) {
  if (param.DataWorld->WorldType() == E_WorldType::League) return E_TipType::League;
  if (param.DataWorld->WorldType() == E_WorldType::Raid) return E_TipType::Raid;
  if (!isLaunchStart) return {};
  return param.UserModel->BestRecordStageTotal() > 1 ? E_TipType::Common : E_TipType::First;
}

}  // namespace

Task<> BattleStartUseCase::BattleStartAsync(bool isLaunchStart, bool isLastLose, E_StartPanel startPanel) {
  auto param = New<SceneParam>();
  param->IsLastLose = isLastLose;
  param->StartPanel = startPanel;
  // The time left of the ascension decides the mode. UserModel can be read here although the param
  // isn't initialized yet.
  co_await (OpenAscension::Find().TimeLeft > 0
                ? param->InitializeAscendAsync()
                : param->InitializeNormalStageAsync(param->UserModel->LastWorld(), param->UserModel->LastStageIndex()));
  co_await SceneMoveAsync(param, isLaunchStart);
}

Task<> BattleStartUseCase::BattleNormalStartAsync(int32_t world, int32_t index) {
  auto param = New<SceneParam>();
  co_await param->InitializeNormalStageAsync(world, index);
  // Needs the DataWorld that the initialization has just provided, so it can't move up.
  New<BattleBreakUseCase>()->Create(*param->DataWorld);
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BossBattleStartAsync(int32_t world, int32_t index, int32_t difficulty,
                                                bool battleTimeAccelMode) {
  auto param = New<SceneParam>();
  co_await param->InitializeNormalStageAsync(world, index, difficulty, battleTimeAccelMode);
  // Comes before Create, so that the break record is made from a world already marked as a boss
  // stage.
  param->DataWorld->SetBossStage();
  New<BattleBreakUseCase>()->Create(*param->DataWorld);
  co_await SceneMoveAsync(param);
}

Task<> BattleStartUseCase::BossBattleStartAsync(Ref<BattleBreakSaveData> data) {
  auto param = New<SceneParam>();
  // A hero saved with 0 HP comes back with 1, so the battle doesn't begin with a dead one; 350
  // stays 350.
  param->CharacterModel->DataCharacter()->SetRemainHpForNextStage(std::max<int64_t>(1, data->HeroStatus->RemainHp));
  co_await param->InitializeNormalStageAsync(data->World, data->Index, data->Difficulty);
  param->DataWorld->SetBossStage();
  // The old record goes along to the new scene; unlike in the fresh starts, none is created here.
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
  // Shares its log event with the special worlds; the world's key tells them apart.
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
  // The handle turns empty when the flow goes, and the flag remembers that there was one. Together
  // they tell a start from outside a battle, which goes on, from a battle that vanished during the
  // fade, which must not load a scene over the title.
  const Handle<BattleFlow> before = BattleFlow::Current();
  const bool comesFromBattle = bool(before);
  co_await App::ScreenFader()->FadeIn();
  if (comesFromBattle && !before) co_return;  // the player was sent to the title meanwhile
  if (comesFromBattle && before->Battle()->Phase() == BattlePhase::Left)
    co_return App::ScreenFader()->FadeOut().Forget();  // is about to be, and has to read why
  // Only now can nothing more be bought or won there.
  if (comesFromBattle) before->Battle()->SaveRepositoryWithoutServer();
  co_await LoadSceneAsync(sceneParam);
}

Task<> BattleStartUseCase::LoadSceneAsync(Ref<SceneParam> sceneParam) {
  // Scenes to try in order, until one opens. In the boss rush the list becomes arena, then stage;
  // in other modes it holds the stage alone.
  std::vector<std::string> scenes{sceneParam->DataWorld->DataStageBattle()->StagePrefab()};
  if (sceneParam->IsBossRushMode) {  // which each start leads into: where there is no arena, the stage itself has to do
    scenes.insert(scenes.begin(), GlobalConfigMaster::GetString(E_GlobalConfig::AscendBattleStagePrefab));
  }
  std::exception_ptr failure;
  for (const std::string& scene : scenes) {
    // Captures copies, so the presenter learns which of the scenes it was opened in, even if that
    // is the second choice.
    SceneManager::Initializer<ScBattlePresenter> handOver = [=](Handle<ScBattlePresenter> presenter) {
      return presenter->InitializeAsync(sceneParam, scene);
    };
    try {
      // A name with a slash comes from a content bundle: "a/b" is loaded as "Scene/a/b", while
      // plain "b" is loaded by its name as it stands.
      co_await (scene.contains('/') ? SceneManager::LoadSceneByContentBundleAsync("Scene/" + scene, handOver)
                                    : SceneManager::LoadSceneAsync(scene, handOver));
      co_return;
    } catch (const Cancelled&) {
      // A cancelled load isn't a missing scene: it ends the attempt at once, without trying the
      // next one or moving to the title.
      throw;
    } catch (const std::exception&) {
      // Kept until the loop is through; if both scenes fail, the caller gets the second failure.
      failure = std::current_exception();
    }
  }
  SceneMove::ToTitle();  // rather than stay behind the cover; its download may mend what is missing
  std::rethrow_exception(failure);
}

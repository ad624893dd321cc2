/*
 * Builds a battle once its scene has opened, starts it and tears it down again. InitializeAsync
 * only keeps the parameters that FinishOpenAsync reads, so it has to come first. FinishOpenAsync
 * dresses the scene, creates the manager and the flow, and sets StartAsync going without waiting
 * for it. From then on the manager's one-second signal drives the daily reset. The battle's phase
 * links the parts: leaving the scene changes it, and a start that is still waiting gives up.
 */
#include "app/battle/ScBattlePresenter.h"

#include "app/battle/OfflineRewardManager.h"
#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleSetup.h"
#include "app/flow/BattleStart.h"
#include "app/flow/StageWiring.h"
#include "app/flow/ending/SceneMoves.h"
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BattleChores.h"
#include "battle/rules/BattleSaver.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Waits.h"
#include "engine/path/PathGrid.h"
#include "framework/fader/ScreenFader.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/StageEnums.h"
#include "master/stage/StageBattleMaster.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/modes/ModeTypes.h"

ScBattlePresenter::ScBattlePresenter() = default;
ScBattlePresenter::~ScBattlePresenter() = default;

Task<> ScBattlePresenter::InitializeAsync(Ref<SceneParam> param, std::string sceneFile) {
  GetNode().SetActive(true);
  _sceneParam = param;
  _sceneFile = sceneFile;
  co_return;
}

Task<> ScBattlePresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  if (!App::ScreenSaver()->IsShow()) StageWiring::LeaveScreenSaverProfile();
  OnBack().Subscribe(this, [this] { return _flow->Scenes().AskForTitleAsync(); });

  auto camera = GetNode().GetScene()->Top().GetBelow<BattleCamera>();
  // Boss rush takes its environment key from the global config, any other battle from its stage's
  // master row.
  co_await _look->DressAsync(_sceneParam->IsBossRushMode
                                 ? GlobalConfigMaster::GetString(E_GlobalConfig::AscendBattleStageEnv)
                                 : _sceneParam->DataWorld->DataStageBattle()->Master()->EnvKey,
                             camera->Camera());
  camera->Initialize(CameraSize);
  _battle = New<BattleManager>();
  _flow = New<BattleFlow>(_battle, _ui);
  // AutoBattle compares this name with the next stage's scene to tell whether a press would change
  // the scene.
  _flow->CurrentStagePrefab = _sceneFile;
  co_await New<BattleSetup>(*_flow)->InitializeAsync(_sceneParam, camera);

  _battle->OnUpdateSec().Subscribe(this, [this] { CheckDailyReset(); });
  _battleBreak->Initialize(_battle);
  _look->SetGrade(_sceneParam->IsBossRushMode);
  App::ScreenSaver()->Connect(*_battle);
  StartAsync().Forget();
}

Task<> ScBattlePresenter::StartAsync() {
  co_await App::ScreenFader()->FadeOut(0.15f);
  if (!co_await BattleSaver::CheckServerAsync(_sceneParam->UserModel) || IsDestroyed()) co_return;
  // Who doesn't take the reward finds the hero fighting, and it still there.
  co_await WhenAny(App::OfflineReward()->StartAsync(_battle), Until(AutoBattle::HasPlayerGone));
  // The wait can outlast the battle's preparation: SceneOutStartAsync may have entered Left
  // meanwhile, and then nothing may start.
  if (IsDestroyed() || _battle->Phase() != BattlePhase::Preparing) co_return;

  const Ref<DataWorld> world = _battle->DataWorld();
  const bool isIdle = world->WorldType() == E_WorldType::Normal && world->IsParkingStage();
  // Parked at stage index 57 this passes 56; every other case passes 0. It isn't awaited, so the
  // defeat and panel steps below go on beside it.
  _flow->Start().StartAsync(isIdle ? world->StageIndex() - 1 : 0).Forget();
  if (!isIdle) co_return;
  co_await _flow->Start().FollowDefeatAsync(_sceneParam->IsLastLose && _sceneParam->StartPanel != E_StartPanel::Raid);
  // The comparison relies on the order of BattlePhase: the panel opens only while the phase still
  // lies ahead of Moving.
  if (!IsDestroyed() && _battle->Phase() < BattlePhase::Moving) co_await ShowStartPanel(_sceneParam->StartPanel);
}

void ScBattlePresenter::CheckDailyReset() {
  if (!_battle->DataWorld()->IsParkingStage()) return;
  // The count goes back to 0 only when a reset happens. With a limit of 60, the 60th call looks at
  // the stamp, and so does each later one until the stamp is due.
  if (++_secondsSinceReset < GlobalConfigMaster::GetInt(E_GlobalConfig::BattleSceneDailyResetCheckSec)) return;
  auto stamps = New<UserTimeStampUseCase>();
  if (!App::Ntp()->IsValid() || !stamps->IsDue(E_TIMESTAMP::LOGIN_BONUS)) return;

  _secondsSinceReset = 0;
  stamps->Stamp(E_TIMESTAMP::LOGIN_BONUS);
  auto counters = New<UserRecoveryUseCase>();
  _battle->Energy()->ResetUseCount();
  // Update gets the energy after its use count has been reset; the other way round it would be
  // handed the old count.
  counters->Update(_battle->Energy());
  counters->ResetCountWithoutEnergy();

  BattleChores::CheckRefillItemAsync(false, false).Forget();  // first: who hears of the new day looks at the tickets
  auto& user = _sceneParam->UserModel;
  user->StartDay();
  New<UserDataUseCase>()->Update(user);
}

Task<> ScBattlePresenter::SceneOutStartAsync() {
  // There is no battle yet if the scene is left before FinishOpenAsync has built it.
  if (_battle) _battle->Enter(BattlePhase::Left);
  // The next scene's grid is there before this one has gone.
  if (auto paths = GetNode().GetScene()->Top().GetBelow<PathGrid>()) paths->GetNode().Destroy();
  return ScenePresenterBase::SceneOutStartAsync();
}

std::vector<Handle<Canvas>> ScBattlePresenter::CanvasesBehindAdverts() const { return GetNode().GetAllBelow<Canvas>(); }

void ScBattlePresenter::OnDestroy() {
  if (_battle) _battle->Clear();
  _flow = nullptr;
}

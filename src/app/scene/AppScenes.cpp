#include "app/scene/AppScenes.h"

#include "app/battle/OfflineRewardManager.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"

void AppScenes::ToTitle() { SceneMove::ToTitle(); }

Task<> AppScenes::MoveToSceneForRaid(Ref<DataRaidBattleRoom> room) {
  if (auto& flow = BattleFlow::Current()) co_await flow->Scenes().MoveToSceneForRaid(room);
}

void AppScenes::ReserveSceneMove() {
  auto& flow = BattleFlow::Current();
  if (!flow) return;
  flow->Leave();
  flow->Battle()->Field().ReserveSceneMove();
}

Task<> AppScenes::ReleaseForSceneMove() {
  if (auto& battle = BattleManager::Instance()) co_await battle->Field().ReleaseForSceneMove();
}

void AppScenes::ForceAppPause() { App::OfflineReward()->ForceAppPause(); }
void AppScenes::StopOfflineReward() { App::OfflineReward()->Stop(); }

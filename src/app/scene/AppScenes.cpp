/*
 * Hands requests on to the running BattleFlow, SceneMove or the offline rewards; where no battle
 * runs, its part is skipped.
 */
#include "app/scene/AppScenes.h"

#include "app/battle/OfflineRewardManager.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/scene/SceneMove.h"
#include "app/title/ScTitlePresenter.h"
#include "base/App.h"
#include "ui/main/controls/ScreenSaverView.h"

void AppScenes::ToTitle() { SceneMove::ToTitle(); }

void AppScenes::LeaveBattle(Leaving leaving) {
  App::OfflineReward()->ForceAppPause();
  if (auto& flow = BattleFlow::Current()) flow->Scenes().LeaveForTitle(leaving);
  App::ScreenSaver()->Hide();  // it would cover the reason, and go on telling of a battle that is over
}

bool AppScenes::IsTitleAhead() const {
  if (!Scenes::Exist()) return true;  // the app is closing
  auto& flow = BattleFlow::Current();
  // True from the moment the battle is heading for the title until the title's presenter is gone,
  // so callers needn't ask for a second move there.
  return (flow && flow->Scenes().IsTitleAhead()) || Scenes::FindFirst<ScTitlePresenter>();
}

Task<> AppScenes::MoveToSceneForRaid(Ref<DataRaidBattleRoom> room) {
  if (auto& flow = BattleFlow::Current()) co_await flow->Scenes().MoveToSceneForRaid(room);
}

void AppScenes::StopOfflineReward() { App::OfflineReward()->Stop(); }

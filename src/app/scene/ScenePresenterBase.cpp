/*
 * Keeps a scene hidden from Awake until OpenAsync, then starts its music and plays its entry in
 * FinishOpenAsync; SceneOutStartAsync plays the way out. Header and back button stay off until the
 * scene asks for them.
 */
#include "app/scene/ScenePresenterBase.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/sound/SoundManager.h"
#include "engine/core/Memory.h"
#include "engine/core/Waits.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/input/BackKey.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

void ScenePresenterBase::Awake() {
  if (_mainCanvas) _mainCanvas->SetEnabled(false);
  if (_commonRootView && _commonRootView->Animation()) _commonRootView->Animation()->SetNormalizedTime(1);
  if (_backButton) _backButton->GetNode().SetActive(false);
  if (_headerView) _headerView->GetNode().SetActive(false);
}

Task<> ScenePresenterBase::OpenAsync() {
  if (_mainCanvas) _mainCanvas->SetEnabled(true);
  return SceneBase::OpenAsync();
}

Task<> ScenePresenterBase::FinishOpenAsync() {
  if (_enableBgm && !Bgm().empty()) App::Sound()->PlayBGM(Bgm());
  co_await CountMoveAsync();
  if (_commonRootView) co_await _commonRootView->EnterAsync();
}

Task<> ScenePresenterBase::SceneOutStartAsync() {
  // The exchange marks the animation as played before it is awaited, so a second call during it
  // returns at once.
  if (_passSceneOutAnimation || std::exchange(_isPlayedOutAnimation, true)) co_return;
  if (_commonRootView) co_await _commonRootView->LeaveAsync();
}

Task<> ScenePresenterBase::InitializeSceneHeaderView(Ref<SceneHeaderViewModel> model) {
  if (!_headerView || !model) co_return;
  co_await _headerView->InitializeAsync(model);
  _headerView->GetNode().SetActive(true);
}

Task<> ScenePresenterBase::CountMoveAsync() {
  FlashMemory& memory = *App::FlashMemory();
  // With a setting of 5 the sixth move trims and the count starts again at 0. Moves between stages
  // in one scene share this counter.
  if (++memory.SceneMoveCount > GlobalConfigMaster::GetInt(E_GlobalConfig::SceneMoveGcCollect)) {
    co_await NextFrame();
    Memory::Trim();
    co_await NextFrame();
    memory.SceneMoveCount = 0;
  }
}

Observable<>& ScenePresenterBase::OnBack() {
  // Callers can subscribe without asking whether there is a button.
  if (!_backButton) return _never;
  BackKey::RegisterLowest(_backButton);
  _backButton->GetNode().SetActive(true);
  return ButtonClickEventHelper::OnClickEvent(_backButton);
}

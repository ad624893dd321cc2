/*
 * Runs the start of the game from the first scene to the title. The shipped tables are put in
 * place first, then the services start, then the connecting sign is added to the permanent scene,
 * and the title is loaded last.
 */
#include "app/start/ScEntryPresenter.h"

#include "app/start/AppStart.h"
#include "app/title/ScTitlePresenter.h"
#include "base/App.h"
#include "domain/session/MasterUpdater.h"
#include "engine/core/Time.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/master/MasterLoader.h"
#include "framework/scene/SceneManager.h"
#include "platform/device/Device.h"

void ScEntryPresenter::Start() {
  Device::KeepAwake();
  InitializeAsync().Forget();
}

Task<> ScEntryPresenter::InitializeAsync() {
  Time::SetFrameRate(60);
  InitialMasterCopy();
  co_await App::InitializeAsync();
  (co_await App::BuiltinLoader()->LoadAsync<Prefab>("Connecting"))->CopyTo(Scenes::Permanent()->Top());
  // Not waited for, so this task may end while the title still loads.
  FinishOpenAsync().Forget();
}

Task<> ScEntryPresenter::FinishOpenAsync() { return SceneManager::LoadSceneAsync<ScTitlePresenter>(); }

void ScEntryPresenter::InitialMasterCopy() {
  MasterUpdater::CopyShippedTables();
  // After the copying, so that tables read earlier are read again from the new files.
  MasterLoader::ClearCacheAll();
}

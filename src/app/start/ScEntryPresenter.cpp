#include "app/start/ScEntryPresenter.h"

#include <filesystem>

#include "app/start/AppStart.h"
#include "app/title/ScTitlePresenter.h"
#include "base/App.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/master/MasterLoader.h"
#include "framework/scene/SceneManager.h"
#include "master/Tables.h"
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
  FinishOpenAsync().Forget();
}

Task<> ScEntryPresenter::FinishOpenAsync() { return SceneManager::LoadSceneAsync<ScTitlePresenter>(); }

void ScEntryPresenter::InitialMasterCopy() {
  namespace fs = std::filesystem;
  const fs::path shipped = fs::path(Files::PackageFolder()).parent_path() / "store" / MasterLoader::DirectoryName;
  for (auto& table : Tables::All()) {
    const fs::path target = MasterLoader::PathOf(table.Name);
    if (Files::Exists(target)) continue;
    auto bytes = Files::Read(shipped / target.filename());
    if (!bytes || !Files::Write(target, *bytes))
      LogWarning("The table " + std::string(table.Name) + " has to be downloaded.");
  }
  MasterLoader::ClearCacheAll();
}

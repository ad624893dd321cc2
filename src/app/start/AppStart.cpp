/*
 * Starts the app's services in an order in which each finds what it needs, and takes the global
 * hooks away again at the end. InitializeAsync first fills the ports through which lower layers
 * reach the app, then makes the objects that stay for the whole game, and last turns on what may
 * need these: error handlers, the notice of refused saves, clock, sound and cloud. ShutDown clears
 * the hooks that would otherwise outlast the services.
 */
#include "app/start/AppStart.h"

#include "app/adverts/AdNetworks.h"
#include "app/battle/BattlePorts.h"
#include "app/battle/OfflineRewardManager.h"
#include "app/scene/AppScenes.h"
#include "app/start/AppServices.h"
#include "app/start/RuleWindows.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "battle/skill/HeroSkillPower.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IScenes.h"
#include "domain/ports/ISkillPower.h"
#include "domain/session/AppDomain.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/MasterUpdater.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/store/AdManager.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/GameServices.h"
#include "framework/assets/ContentBundleManager.h"
#include "framework/assets/FileDownloader.h"
#include "framework/fader/ScreenFader.h"
#include "framework/input/DefaultInputBlocker.h"
#include "framework/network/Request.h"
#include "framework/network/RequestRecords.h"
#include "framework/save/SaveDataManager.h"
#include "framework/scene/SceneManager.h"
#include "master/PassingMessage.h"
#include "platform/Platform.h"
#include "services/Services.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/controls/ScreenSaverView.h"

namespace {
/// A copy of a prefab that came with the app, for as long as the game runs.
template <class T>
Task<Handle<T>> KeepBuiltinAsync() {
  // The prefab is found by the name of the type, so the two have to be renamed together, and its
  // copy has to carry a T.
  auto prefab = co_await App::BuiltinLoader()->LoadAsync<Prefab>(std::string(TypeName<T>()));
  co_return prefab->CopyTo(Scenes::Permanent()->Top())->template Get<T>();
}

Ref<CommonRequest> AddContentVersions(Request&, Ref<CommonRequest> common) {
  // Both versions are read anew at each call, so requests after an update carry the new ones.
  common->ResourceVersion = App::ContentBundle()->GetVersion();
  common->MasterVersion = App::MasterUpdater()->GetVersion();
  return common;
}

/// Play goes on, and every save tries again: the word goes by itself when none is refused any more.
Task<> TellOfFullDiskAsync(std::shared_ptr<double> lastRefusal) {
  constexpr float minute = 60;
  // The time is shared with the handler below, so a further refusal keeps the message up. With
  // refusals at 100 and 150 seconds it goes after 270, not after 220.
  co_await ShowPassingMessage(App::Popup(), "SYSTEM_ERROR_DEVICE_FULL",
                              [=] { return Time::Now(Clock::Real) > *lastRefusal + 2 * minute; });
  // The task isn't done for another minute, and the handler shows no second message until it is.
  // So a refusal right after the message has gone stays silent.
  co_await Delay(minute, Clock::Real);
}

void TellOfRefusedSaves() {
  // The subscription belongs to the watcher, which must exist before this is called.
  SaveDataManager::OnRefused().Subscribe(
      &*App::Watcher(), [last = std::make_shared<double>(), telling = std::optional<Task<>>()]() mutable {
        *last = Time::Now(Clock::Real);
        // The time was noted first, so a message that is up already sees it. `telling` is empty
        // until the first refusal, and afterwards keeps the task that tells whether a message is
        // still under way.
        if (!telling || telling->IsDone()) telling = TellOfFullDiskAsync(last);
      });
}

void StartSound(const OptionSaveData& options) {
  // The loader comes first, then the volumes that the player has set.
  App::Sound()->Initialize(App::Loader());
  App::Sound()->SetBgmVolume(options.MusicVolume);
  App::Sound()->SetSeVolume(options.SeVolume);
}
}  // namespace

Task<> App::InitializeAsync() {
  Slots& app = Services();
  CreateDomain(app.Platform);
  // The ports are all set before the first co_await, as other code may run during a wait and ask
  // for them.
  GameServices::Set(New<AppServices>());
  IRuleWindows::Set(New<RuleWindows>());
  IScenes::Set(New<AppScenes>());
  IBattleProgress::Set(New<BattleProgress>());
  IScreenMoves::Set(New<ScreenMoves>());
  ISkillPower::Set(New<HeroSkillPower>());
  SceneManager::SetAssetLoader(app.Loader);

  app.ScreenFader = co_await KeepBuiltinAsync<::ScreenFader>();
  app.ScreenFader->FadeOutImmediate();
  app.Ads->Initialize({New<AdNetworkB>(app.Platform->Adverts), New<AdNetworkA>(app.Platform->Adverts),
                       New<AdNetworkC>(app.Platform->Adverts)});
  // Needed by the next line, and by TellOfRefusedSaves further down, which ties its subscription
  // to it.
  app.Watcher = Node::Create("GoAppWatcher")->Add<GoAppWatcher>();
  app.OfflineReward = New<OfflineRewardManager>(app.Watcher);
  app.ScreenSaver = co_await KeepBuiltinAsync<ScreenSaverView>();
  app.SystemTextCanvas = co_await KeepBuiltinAsync<::SystemTextCanvas>();
  app.InputBlocker = co_await KeepBuiltinAsync<DefaultInputBlocker>();
  // Has to be ready before the refused saves are watched, as their message is shown through this
  // popup.
  co_await app.Popup->InitailzeAsync(app.BuiltinLoader);

  Request::OnCommonSetting = AddContentVersions;
  NetworkErrorHandler::InitializeErrorHandler();
  TellOfRefusedSaves();
  app.Ntp->Start();
  StartSound(*OptionSaveData::Instance());
  // The start doesn't wait for the cloud, so it may still be connecting when this task ends.
  app.Firebase->InitializeAsync().Forget();
  PerformanceController::UpdatePerformance(PerformanceType(OptionSaveData::Instance()->PerformanceTypeIndex));
}

// The scenes go while their loader is still set, and the domain closes last, when no request,
// download or screen move can reach it through these hooks.
void App::ShutDown() {
  SceneManager::Reset();
  SceneManager::SetAssetLoader(nullptr);
  Request::ClearErrorHandlers();
  Request::OnCommonSetting = nullptr;
  FileDownloader::SetRetryConfirm(nullptr);
  IScreenMoves::Set(nullptr);
  CloseDomain();
}

/*
 * Counts real seconds during a stage and uses them to ask the clock again, refresh the remote
 * settings and look for a maintenance. The maintenance check follows a fetch but also has its own
 * counter, so it runs on stages without the periodic fetch too. Two flags are shared by these
 * paths: one keeps fetches from overlapping, the other is set once the way to the title has begun
 * and ends later fetches and checks.
 */
#include "app/flow/ServerWatch.h"

#include "app/flow/BattleFlow.h"
#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "domain/session/MaintenanceHold.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Waits.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/text/Localize.h"

void ServerWatch::WatchStage() {
  _curRemoteUpdate = _curTimeForMaintenance = 0;
  // Not the battle's seconds: the word that the clock is missing may hold a fight, and waits for it.
  ForStage(Interval(1, Clock::Real).Subscribe(Screen(), [this](int64_t) { CountSecond(); }));
  ForStage(_battle->OnGameStart().Subscribe(Screen(), [this] { return UpdateRemoteConfig(); }));
}

void ServerWatch::CountSecond() {
  // After a return from the background the clock asks only once, and claims and the new day wait for its answer.
  constexpr int32_t secondsBetweenClockRequests = 5;
  // The counter is read before it goes up, so an uncached clock is asked in seconds 2, 7 and 12,
  // when it stands at 1, 6 and 11.
  if (!App::Ntp()->IsCached() && _curTimeForMaintenance % secondsBetweenClockRequests == 1)
    App::Ntp()->CheckInternetAsync().Forget();

  // The counter rises only on a parking stage, as the first test fails elsewhere. With a setting
  // of 60 the fetch comes in second 61.
  if (World()->IsParkingStage() &&
      ++_curRemoteUpdate > GlobalConfigMaster::GetInt(E_GlobalConfig::RemoteUpdateSecCount)) {
    _curRemoteUpdate = 0;
    UpdateRemoteConfig().Forget();
  }
  if (++_curTimeForMaintenance > GlobalConfigMaster::GetInt(E_GlobalConfig::CheckMaintenanceSec)) {
    _curTimeForMaintenance = 0;
    CheckServerMaintenance().Forget();
  }
}

Task<> ServerWatch::UpdateRemoteConfig() {
  if (_isMaintenance || _isRemoteConfigLoading) co_return;
  {
    FlagScope loading(_isRemoteConfigLoading);
    co_await FetchAsync();
  }
  co_await CheckServerMaintenance();
}

Task<> ServerWatch::FetchAsync() {
  auto stamps = New<UserTimeStampUseCase>();
  if (!stamps->IsDue(E_TIMESTAMP::REMOTE_CONFIG_FETCH)) co_return;
  // Stamped before the request, so a failed fetch counts as well and isn't repeated at once.
  stamps->Stamp(E_TIMESTAMP::REMOTE_CONFIG_FETCH);
  if (co_await App::Firebase()->Remote()->UpdateAsync(false)) co_return;
  // The next try comes by itself, and an open message would hold the automatic battle.
  co_await PopupExtension::ShowOk(App::Popup(), E_Localize::RemoteConfigError, "",
                                  GlobalConfigMaster::GetInt(E_GlobalConfig::AutoCloseTimePopup));
}

Task<> ServerWatch::CheckServerMaintenance() {
  auto remote = App::Firebase()->Remote();
  auto server = remote->GetCurrentSever();
  if (!server || remote->IsSuperUser() || MaintenanceHold::IgnoreMaintenance() || _isMaintenance ||
      _battle->Phase() == BattlePhase::Left)
    co_return;
  if (server->GetReviewVersion() >= 1 && server->GetReviewVersion() == App::AppVersion()) co_return;

  // True for a session begun before a maintenance that is over by now: login at 100, start at 200,
  // end at 300, now 400.
  const bool hasPlayedThrough = App::LoginTs() < server->MaintenanceStartTime &&
                                server->MaintenanceStartTime < server->MaintenanceEndTime &&
                                server->MaintenanceEndTime < App::Ntp()->UnixTimeMs() &&
                                GlobalConfigMaster::GetInt(E_GlobalConfig::DisableCheckPassMaintenance) == 0;
  if (!server->IsMaintenance() && !hasPlayedThrough) co_return;
  // Set before the first wait, since the seconds go on counting and the next check would open the
  // message again.
  _isMaintenance = true;
  co_await ForceTitle(E_Localize::ServerMaintenance);
}

Task<> ServerWatch::ForceTitle(E_Localize localize) {
  IScenes::Current().LeaveBattle();
  const int32_t shownFor = GlobalConfigMaster::GetInt(E_GlobalConfig::MaintenancePopupTime);
  auto message = PopupExtension::ShowLast(App::Popup(), Localize::Get(localize));
  // A positive time leaves the message open and goes on after that many real milliseconds;
  // otherwise the message itself is waited for.
  if (shownFor > 0) {
    message.Forget();
    co_await DelayMs(shownFor, Clock::Real);
  } else {
    co_await message;
  }
  if (_flow) SceneMove::ToTitle();  // whoever has gone there already may be playing again
}

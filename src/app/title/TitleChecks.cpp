/*
 * Brings the remote settings to the title and acts on them. The first fetch is repeated until it
 * succeeds or the player gives up; then addresses are set, an outdated app is held back, and
 * terms, notice and advert weights follow. Before a login the chosen server is checked for
 * maintenance, which may fetch the settings once more. Both fetches note their time, and that
 * stamp decides whether the maintenance check believes the settings at hand.
 */
#include "app/title/TitleChecks.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/DataRemoteRoot.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/session/AppDomain.h"
#include "domain/store/AdManager.h"
#include "domain/store/IAdBase.h"
#include "engine/core/DateTime.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/data/Preferences.h"
#include "framework/assets/ContentBundleManager.h"
#include "framework/config/AppInfo.h"
#include "framework/config/Config.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "master/url/UrlByServer.h"
#include "platform/Platform.h"
#include "platform/device/Device.h"
#include "ui/kit/OpenWindow.h"
#include "ui/settings/account/TermOfServicePopup.h"

namespace {
constexpr float longestCloudStart = 25;  // seconds
constexpr const char* termsKey = "TermOfService";

const Ref<SDKFirebaseRemote>& RemoteSettings() { return App::Firebase()->Remote(); }

Task<> WaitForCloudAsync() {
  Connecting indicator;
  auto isUp = [] { return App::Firebase()->IsInitialized(); };
  // WhenAny gives the index of the wait that ended first, so 1 means that the 25 seconds ran out.
  // The message isn't awaited and nothing is thrown: the caller goes on to its fetch either way.
  if (co_await WhenAny(Until(isUp), Delay(longestCloudStart, Clock::Real)) == 1)
    App::Popup()->ShowOk("Error", "Server Init Failed").Forget();
}

/// False where the player has had enough.
Task<bool> AskToTryAgainAsync() {
  return PopupExtension::ShowYesNo(App::Popup(), Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT),
                                   Localize::Get(E_Localize::RemoteConfigError), Localize::Get("TryAgain"),
                                   Localize::Get("QuitGame"));
}

/// Who can't be shown any document is asked once there is one.
Task<> AskForTermsAsync() {
  auto& terms = *RemoteSettings()->TermOfService();
  if (terms.Service().empty() && terms.Privacy().empty()) co_return;
  // Only players with Korean set are asked, and only until the note is stored. It is written after
  // the popup has closed, so that leaving the game in between brings the question back.
  if (SaveDataManager::Store().GetInt(termsKey) != 0 ||
      OptionSaveData::Instance()->LanguageIndex != int32_t(E_Language::Kor))
    co_return;
  co_await OpenWindow<TermOfServicePopup>(true, true);
  SaveDataManager::Store().SetInt(termsKey, 1);
}

Task<> ShowNoticeAsync() {
  auto notice = RemoteSettings()->Notice()->GetNotice(App::AppVersion());
  if (!notice || !notice->IsShow() || notice->Desc().empty()) co_return;
  // A font size below 1 counts as unset: 0 gives 32, while 24 stays 24.
  co_await App::Popup()->ShowOk(Localize::Get(E_Localize::NoticePopupTitle), notice->Desc(),
                                notice->FontSize >= 1 ? notice->FontSize : 32);
}

void SetAdvertWeight(E_Ads network, int64_t weight) {
  if (auto adapter = App::Ads()->GetAd(network)) adapter->SetWeight(int32_t(weight));
}

Task<> ShowMaintenanceAsync(Ref<ServerEntity> server) {
  // The end is named only where IsMaintenanceTime holds; it is kept in Unix milliseconds and shown
  // in local time.
  if (!server->IsMaintenanceTime()) return PopupExtension::ShowOk(App::Popup(), E_Localize::ServerMaintenance);
  const std::string end = ProjectUtil::GetTimeFormatShort(DateTime::FromUnixMs(server->MaintenanceEndTime).ToLocal());
  return PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::ServerMaintenanceWithEndTime, end));
}
}  // namespace

Ref<ServerEntity> TitleChecks::ChosenServer() {
  const int32_t chosen = UserAccount::Instance()->Server;
  auto& list = RemoteSettings()->Server();
  return list ? list->Servers.Find([=](auto& server) { return server->ServerIndex == chosen; }) : nullptr;
}

Task<bool> TitleChecks::FetchRemoteAsync() {
  co_await WaitForCloudAsync();
  App::Platform().CrashReports->SetKey("AppVersion", AppInfo::Version);
  while (!co_await RemoteSettings()->UpdateAsync(true)) {
    if (!co_await AskToTryAgainAsync()) co_return false;
  }
  // Reached only after a successful fetch. The maintenance check measures the age of the settings
  // from here.
  _remoteStampTime = Time::Now(Clock::Real);
  App::ClearCache();
  co_return true;
}

Task<> TitleChecks::InitializeRemote() {
  // Has to come first: it sets the address service that the next line asks for the bundle address.
  co_await VersionCheck();
  App::ContentBundle()->SetAssetUrl(App::Url()->ContentBundle());
  co_await AskForTermsAsync();
  co_await ShowNoticeAsync();
  SetAdvertWeight(E_Ads::NetworkB, RemoteSettings()->AdsAdmobWeight());
  SetAdvertWeight(E_Ads::NetworkA, RemoteSettings()->AdsUnitWeight());
}

Task<> TitleChecks::VersionCheck() {
  auto version = RemoteSettings()->Version()->GetVersion();
  if (!version) co_return;
  auto url = New<UrlByServer>();
  url->SetContentBundleUrl(version->GetAsset());
  url->SetMasterUrl(version->GetMaster());
  url->SetApiUrl(version->Api);
  Config::Instance()->Network->BaseURL = version->Api;
  App::SetUrl(url);

  // With 105 demanded, an app at 105 or above passes, while one at 104 stays here: nothing in the
  // loop raises its version, so the messages come round until the game is closed.
  while (App::AppVersion() < version->AppVersion()) {
    co_await PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::NeedToUpdateAppFormat,
                                                                            version->AppVersion(), App::AppVersion()));
    if (!RemoteSettings()->AppUrl().empty()) Device::Open(RemoteSettings()->AppUrl());
    if (RemoteSettings()->AppUpdateHelpUrl().empty()) continue;
    if (co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::TipCantUpdateApp))
      Device::Open(RemoteSettings()->AppUpdateHelpUrl());
  }
}

Task<bool> TitleChecks::CheckServer() {
  if (RemoteSettings()->IsSuperUser()) co_return true;
  auto server = ChosenServer();
  // A review version of 0 or less never matches. A match spares the player the maintenance check,
  // but not the version check below.
  if (server && server->GetReviewVersion() > 0 && server->GetReviewVersion() == App::AppVersion()) {
    co_await PopupExtension::ShowOk(App::Popup(), E_Localize::PassMaintenanceReviewVersion,
                                    "This is a version submitted for app review");
  } else if (auto closed = co_await ServerInMaintenanceAsync()) {
    co_await ShowMaintenanceAsync(closed);
    co_return false;
  }
  // Checked again, since the maintenance check may just have fetched settings with other addresses
  // or a higher version.
  co_await VersionCheck();
  co_return true;
}

/// Settings that say so are fetched anew first, unless they are fresh. Where that fails, the player may try to log in.
Task<Ref<ServerEntity>> TitleChecks::ServerInMaintenanceAsync() {
  auto server = ChosenServer();
  if (!server || !server->IsMaintenance()) co_return nullptr;
  {
    Connecting indicator;
    co_await Delay(1);
  }
  // With a limit of 60, settings fetched 40 seconds ago are believed and the server counts as
  // closed; from 60 on they are fetched anew.
  if (Time::Now(Clock::Real) - _remoteStampTime < GlobalConfigMaster::GetInt(E_GlobalConfig::RemoteFetchTitleSec))
    co_return server;
  // Stamped before the fetch, so that a failed attempt counts too and the next one within the
  // limit makes do with the settings at hand.
  _remoteStampTime = Time::Now(Clock::Real);
  if (!co_await RemoteSettings()->UpdateAsync(true)) co_return nullptr;
  _subjectServersChanged.Send();
  // Looked up again, because the entry from before the fetch may be outdated or gone from the
  // list.
  server = ChosenServer();
  co_return server && server->IsMaintenance() ? server : nullptr;
}

#include "domain/session/DeviceManager.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/util/ProjectUtilFiles.h"
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {
bool IsSessionChecked() {
  return App::Firebase()->IsInitialized() && App::Firebase()->Remote()->GlobalInt()->DisableSessionToken == 0;
}

bool IsOneLoginOnly() {
  return !GlobalConfigMaster::GetDictionary() || GlobalConfigMaster::GetInt(E_GlobalConfig::DeviceCheckSystem) != 0;
}

/// The sum proves nothing to anybody.
std::string SumOf(const std::string& session) { return ProjectUtil::ToMD5(session).substr(0, 8); }

/// Earlier games wrote bytes, with which a hosted database refuses the whole save.
bool IsPlainText(const std::string& login) {
  return std::ranges::all_of(login, [](char c) { return ' ' <= c && c <= '~'; });
}
}  // namespace

DeviceManager::DeviceManager() {
  Scenes::OnPaused().Subscribe(this, [this] { SendSave(); });
}

void DeviceManager::Initialize(Ref<SDKFirebaseDatabase> db) {
  ReleaseEvent();
  _login = Login::InForce;
  _db = std::move(db);
  std::string uid = UserAccount::Load()->Uid;
  _root = _db->GetCollection(DB_DeviceCheckUseCase::Collection).Child(uid);
  _accountRoot = _db->Root().Child("account").Child(uid);
}

void DeviceManager::On() {
  if (!_root || !_listeners.empty()) return;
  const auto status = _accountRoot->Child("server_status");
  _listeners = {_root->OnChildAdded([this](auto& child) {
                  if (child.Key() == "Login") HearLogin(child);
                }),
                _root->OnChildChanged([this](auto& child) { HearLogin(child); }),
                // Each login sets it back, so what is there already was written while the game was still being loaded.
                status.OnChildAdded([this](auto& child) { HearStatus(child); }),
                status.OnChildChanged([this](auto& child) { HearStatus(child); }),
                _accountRoot->Child(std::to_string(_db->Server())).OnValue([this](auto& node) {
                  HearNick(node.Value().ToString());
                })};
}

void DeviceManager::ReleaseEvent() {
  Off();
  if (_login != Login::None) _login = Login::Ended;
}

void DeviceManager::SendSave() const {
  if (_login == Login::InForce) New<DB_UserDataUseCase>()->SendSavedAsync().Forget();
}

std::string DeviceManager::SessionProof() const { return IsSessionChecked() && IsOneLoginOnly() ? _sessionToken : ""; }

void DeviceManager::GoOnFrom(List<std::string> logins, int32_t playTime) {
  constexpr int32_t most = 1000;  // a server that was restored, or another device, may have a save of months ago
  _logins = {};
  if (SessionProof().empty()) return;
  if (logins) _logins.AddRange(logins.Where(IsPlainText));
  const std::string login = Format("{0} {1}", SumOf(SessionProof()), playTime);
  if (!_logins.Contains(login)) _logins.Add(login);
  while (_logins.Count() > most) _logins.RemoveAt(0);
}

void DeviceManager::HearLogin(const DatabaseSnapshot& child) {
  auto login = SDKFirebaseDatabase::Decode<DB_DeviceCheckUseCase::Entity>(child);
  if (!login) return;
  if (_login == Login::InForce && IsEarlierLogin(login->Session)) return RenewAsync(login->Session).Forget();
  bool isForeign =
      login->Device != UserAccount::Load()->Device || (IsSessionChecked() && login->Session != _sessionToken);
  if (isForeign) GiveWayAsync(login->Device, !_sessionToken.empty() && login->Before == _sessionToken).Forget();
}

/// Each login has a mark of its own: an earlier one comes back only with a server that was restored from a copy.
bool DeviceManager::IsEarlierLogin(const std::string& session) const {
  return session != _sessionToken &&
         std::ranges::any_of(_logins, [sum = SumOf(session)](auto& login) { return login.starts_with(sum); });
}

/// The save there is as old, and the next write of some stores alone would mix the two.
Task<> DeviceManager::RenewAsync(std::string earlierSession) {
  co_await New<DB_DeviceCheckUseCase>()->RenewAsync(earlierSession);
  SendSave();
}

/// Only the device that has played until now has the newest state. One that has slept through a login has an old one.
Task<> DeviceManager::GiveWayAsync(std::string device, bool isLatest) {
  if (IsOneLoginOnly()) {
    if (!HasHandedOver()) _login = Login::Ended;  // each start of the other device is a login again
    IScenes::Current().LeaveBattle();
    const std::string session = _sessionToken;
    const bool isHandedOver = isLatest && co_await New<DB_UserDataUseCase>()->HandOverAsync();
    // A slow line leaves time for the title, and for a new login.
    if (isHandedOver && session == _sessionToken && !_listeners.empty()) _login = Login::HandedOver;
  }
  co_await MoveTitleByAnotherLogin(device, true);
}

void DeviceManager::HearStatus(const DatabaseSnapshot& child) {
  auto* text = child.Value().As<std::string>();
  int32_t status = ParseInt32(text ? *text : child.Json()).value_or(0);
  if (child.Key() != std::to_string(_db->Server()) || status < 1) return;
  MoveTitleByAdmin(status, true).Forget();
}

/// Under another name than the server knows, nobody may speak or join a raid. Where several logins may play on, another
/// one may have paid for it.
void DeviceManager::HearNick(const std::string& nick) const {
  const auto user = PlaySession::CurrentUser();
  if (_login == Login::InForce && IsOneLoginOnly() && user && !nick.empty() && nick != user->NickName())
    New<NickChangeUseCase>()->Keep(user->NickName());
}

Task<> DeviceManager::MoveTitleByAnotherLogin(std::string device, bool isSaveLog) {
  New<UserLogUseCase>()->Log(E_LogEvent::AnotherDeviceLogin, device);
  if (isSaveLog) co_await New<DB_LogUseCase>()->SaveAsync(true, true);
  if (!IsOneLoginOnly()) co_return;

  IScenes::Current().StopOfflineReward();
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::TitleToQuit) == 1) {
    co_await PopupExtension::ShowLast(
        App::Popup(), Localize::Get(E_Localize::DeviceDiffentAppQuit, "Signed in from another device. App Quit."));
    Engine::Quit();
  } else {
    co_await PopupExtension::ShowLast(App::Popup(), Localize::Get(E_Localize::DeviceDiffentToTitle,
                                                                  "Signed in from another device. Back to the title."));
    IScenes::Current().ToTitle();
  }
}

Task<> DeviceManager::MoveTitleByAdmin(int32_t status, bool isSaveLog) {
  _login = Login::Ended;
  IScenes::Current().LeaveBattle(Leaving::Discard);  // a save would undo a repair
  if (isSaveLog) {
    New<UserLogUseCase>()->Log(E_LogEvent::KickByAdmin, {status});
    co_await New<DB_LogUseCase>()->SaveAsync(true, true);
  }
  std::string text =
      Localize::Get("MoveTitleByAdmin_" + std::to_string(status), Localize::Get(E_Localize::MoveTitleByAdmin));
  co_await PopupExtension::ShowLast(App::Popup(), text);
  IScenes::Current().ToTitle();
}

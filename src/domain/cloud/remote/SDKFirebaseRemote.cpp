/*
 * Takes the operators' settings from their own service, or from the database where that fails, and
 * puts them in force as a whole. Both ways end in `UpdateByDataRemoteRoot`, which checks the
 * record, replaces the sections held here, marks the object ready and then tells the subscribers.
 */
#include "domain/cloud/remote/SDKFirebaseRemote.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "platform/CloudSettings.h"
#include "platform/device/Device.h"

namespace {
constexpr float fetchSeconds = 10;

/// A section or list that is written as null is a mistake; one that is left out is empty.
bool HasAllSections(const DataRemoteRoot& root) {
  // Each outer pointer is tested before its inner one, so a null section ends the test early.
  return root.ServerLive && root.ServerLive->Servers && root.Version && root.Version->Versions && root.super_user &&
         root.super_user->Users && root.notice && root.notice->List && root.timestamp && root.timestamp->List &&
         root.check_log && root.check_log->List && root.term_of_service && root.global_int && root.single;
}
}  // namespace

Task<bool> SDKFirebaseRemote::UpdateAsync(bool showConnect) {
  {
    // Timer and fetch share this, and whichever sets it first decides. The inner block ends before
    // the database is asked, so `connecting` is gone by then.
    Completion<bool> fetched;
    std::optional<Connecting> connecting;
    if (showConnect) connecting.emplace();
    Subscription limit = Timer(fetchSeconds, Clock::Real).Subscribe(this, [fetched] { fetched.Set(false); });
    FetchAsync(fetched).Forget();
    if (co_await fetched) co_return true;
  }
  co_return co_await UpdateForDB();
}

/// Goes on when nobody waits any more: late settings are applied all the same.
Task<> SDKFirebaseRemote::FetchAsync(Completion<bool> fetched) {
  try {
    co_await _settings->FetchAsync();
    _settings->Activate();
    InitDataRemoteRoot();
  } catch (const Cancelled&) {
    // A cancellation is no failure: it is passed on unreported.
    throw;
  } catch (const std::exception&) {
    App::Firebase()->Report(std::current_exception());
    fetched.Set(false);
  }
  fetched.Set(_isReady);
}

Task<bool> SDKFirebaseRemote::UpdateForDB() {
  co_return UpdateByDataRemoteRoot(co_await App::Firebase()->Database()->GetRemoteRoot());
}

bool SDKFirebaseRemote::InitDataRemoteRoot() {
  const std::string& text = _settings->Text();
  return !text.empty() && UpdateByDataRemoteRoot(Json::Read<Ref<DataRemoteRoot>>(text));
}

bool SDKFirebaseRemote::UpdateByDataRemoteRoot(Ref<DataRemoteRoot> root) {
  // Everything is checked before the first field is assigned, so a bad record leaves no mix of old
  // and new sections.
  if (!root || root->Active == 0 || !HasAllSections(*root)) return false;
  _remoteAll = root;
  _single = root->single;
  _server = New<DataRemoteServer>(root->ServerLive);
  _version = New<DataRemoteVersion>(root->Version);
  _superUser = New<DataRemoteUserList>(root->super_user);
  // Set before the signal, so that subscribers already find `IsReady` true.
  _isReady = true;
  _subjectRemoteUpdate.Send();
  return true;
}

Ref<ServerEntity> SDKFirebaseRemote::GetCurrentSever() const {
  if (!_server) return nullptr;
  int32_t index = App::Firebase()->Database()->Server();
  return _server->Servers.Find([&](auto& server) { return server->ServerIndex == index; });
}

// Whatever isn't Android gets the iOS address.
const std::string& SDKFirebaseRemote::AppUrl() const {
  return Device::Kind() == DeviceKind::Android ? _single->app_url_and_live : _single->app_url_ios_live;
}

const std::string& SDKFirebaseRemote::AppUpdateHelpUrl() const {
  return Device::Kind() == DeviceKind::Android ? _single->update_help_and : _single->update_help_ios;
}

/*
 * Carries out the game's reads and writes on the realtime database, with server paths that start
 * at the chosen server's number. Sets and updates pass through WriteAsync, which first awaits one
 * shared network wait, then shows the indicator through Online if asked to, and turns the result
 * into a bool or a Cancelled. Reads and removals don't wait for the network here. Initialize has
 * to come before SetServer, since it clears the server path. Notices of maintenance are left to
 * MaintenanceWatch.
 */
#include "domain/cloud/database/SDKFirebaseDatabase.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/MaintenanceWatch.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/session/GoAppWatcher.h"
#include "framework/network/ConnectingCounter.h"
#include "master/PassingMessage.h"
#include "master/define/E_Localize.h"
#include "platform/PlatformError.h"

/// One count of the connecting indicator.
class SDKFirebaseDatabase::Online {
public:
  explicit Online(SDKFirebaseDatabase& db) : _db(db) { _db._isOnline = true; }
  ~Online() {
    // Its own count has to go before the check, as members are destroyed only after this body.
    // With two calls open, the first to end still finds a count of 1 and leaves the flag on.
    _connecting.reset();
    if (ConnectingCounter::ConnectCount() < 1) _db._isOnline = false;
  }
  Online(const Online&) = delete;

private:
  SDKFirebaseDatabase& _db;
  std::optional<Connecting> _connecting{std::in_place};
};

SDKFirebaseDatabase::SDKFirebaseDatabase() : _maintenance(New<MaintenanceWatch>()) {}

void SDKFirebaseDatabase::Initialize(Ref<::Database> database) {
  _database = std::move(database);
  _serverPath.clear();
}

void SDKFirebaseDatabase::SetServer(int32_t index) {
  _server = index;
  _serverPath = std::to_string(index);
  _maintenance->CheckServerDownEvent();
}

DatabaseReference SDKFirebaseDatabase::GetRaidRoot() const {
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  return server && !server->RaidPath.empty() ? Root().Child(server->RaidPath) : GetServerRoot();
}

std::string SDKFirebaseDatabase::GetKeyForDebug(const DatabaseReference& dbref) {
  std::string parent = dbref.Parent().Key();
  // For the path 1/userinfo/abc this gives userinfo/abc.
  return parent.empty() ? dbref.Key() : parent + "/" + dbref.Key();
}

void SDKFirebaseDatabase::CheckMaintenanceSystemChat() { _maintenance->CheckMaintenanceSystemChat(); }

Observable<int32_t>& SDKFirebaseDatabase::OnServerDownRemainMinte() { return _maintenance->OnRemainMinute(); }

// ---- Reading

Task<DatabaseSnapshot> SDKFirebaseDatabase::ReadAsync(DatabaseQuery query) {
  if (!_database) throw PlatformError("the database isn't open");
  Online online(*this);
  co_return co_await query.GetAsync();
}

Task<DatabaseSnapshot> SDKFirebaseDatabase::ReadOrNothingAsync(DatabaseQuery query) {
  try {
    co_return co_await ReadAsync(std::move(query));
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    co_return DatabaseSnapshot();
  }
}

Task<Ref<DataRemoteRoot>> SDKFirebaseDatabase::GetRemoteRoot() {
  return GetDataAsync<DataRemoteRoot>(Root().Child("union/remote"));
}

// ---- Writing

Task<bool> SDKFirebaseDatabase::SetJsonAsync(DatabaseReference dbref, std::string json, bool showConnect) {
  // A reference without a key is the root, and setting that would replace the whole database.
  if (dbref.Key().empty()) co_return false;
  // The lambda moves the text out, so it may run only once; what it captures by reference lives on
  // while this coroutine waits.
  co_return co_await WriteAsync([&] { return dbref.SetJsonAsync(std::move(json)); }, showConnect);
}

Task<bool> SDKFirebaseDatabase::UpdateChildAsync(DatabaseReference dbref, JsonValue::Members dic, bool showConnect) {
  co_return co_await WriteAsync([&] { return dbref.UpdateAsync(std::move(dic)); }, showConnect);
}

Task<> SDKFirebaseDatabase::RemoveDataAsync(DatabaseReference dbref) {
  if (!_database) co_return;
  Online online(*this);
  co_await dbref.RemoveAsync();
}

Task<bool> SDKFirebaseDatabase::WriteAsync(std::function<Task<WriteResult>()> write, bool showConnect) {
  if (!_database) co_return false;
  bool hasAppEnded = false;
  try {
    // All writes stand in one queue, or a new save would pass an older one that still waits behind the message.
    if (!_networkWait || _networkWait->IsDone()) _networkWait = WaitForNetworkAsync();
    // A copy is awaited, since a later write may replace the member once that wait is done.
    co_await Task<>(*_networkWait);

    std::optional<Online> online;
    if (showConnect) online.emplace(*this);
    WriteResult result = co_await write();
    if (result == WriteResult::Done) co_return true;
    // Only noted here and thrown after the try, so that the handler below can't make a plain false
    // of it.
    hasAppEnded = result == WriteResult::Cancelled;
  } catch (const std::exception&) {  // the message was closed by somebody else
  }
  if (hasAppEnded) throw Cancelled();  // whoever waited would go on to screens that are no more
  co_return false;
}

// Ends at once where there is a network. Otherwise the message is shown again each time it closes
// without isOver being true.
Task<> SDKFirebaseDatabase::WaitForNetworkAsync() {
  // Whoever has gone away meanwhile can't answer: the write fails then.
  auto isOver = [] { return ProjectUtil::IsNetworkable() || (App::Watcher() && App::Watcher()->HasPlayerGone()); };
  while (!isOver()) co_await ShowPassingMessage(App::Popup(), ToText(E_Localize::NEED_NETWORK_FUNC), isOver);
}

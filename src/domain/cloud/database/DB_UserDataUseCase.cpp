/*
 * Moves a player's save between the device, the cloud and the player's next device. A normal save
 * gathers the live stores, notes their revisions in PendingChanges, writes everything or the
 * changed parts below the user's id, and clears the marks only when that has worked. When a login
 * replaces another, HandOverAsync leaves the state in the backup collection together with its
 * session, and ReceiveAsync on the new device waits for it, makes it the main save and removes it.
 * The server is fixed at construction, and an account of another server is refused.
 */
#include "domain/cloud/database/DB_UserDataUseCase.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/mission/UserMissionRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OfflineSaveData.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "engine/data/DataError.h"
#include "framework/network/ConnectingCounter.h"
#include "platform/PlatformError.h"

namespace {
/// The child of a cloud save by which the server sees from which login it comes.
constexpr const char* sessionKey = "Session";
constexpr float longestHandover = 5, longestNotice = 3;  // seconds

using SaveKind = NetworkErrorHandler::SaveKind;

/// Whoever saves in passing tries again soon, and the device has it all.
Task<bool> TellAsync(SaveKind kind, bool isWritten, bool isNoticed) {
  co_return isNoticed ? co_await NetworkErrorHandler::CheckSaveAsync(kind, isWritten) : isWritten;
}

/// The stores that a write takes, as they are at its start. What changes while it is under way stays marked.
class PendingChanges {
public:
  PendingChanges() {
    for (auto& store : App::Repository()->GetNeedUpdateDB()) _stores.emplace_back(store, store->Revision());
    // Mere progress marks no store, but has to last as long as what was gained with it.
    const Ref<RepositoryNeedUpdateDB> missions = App::Repository()->Mission();
    // A marked mission store is in the list already, and a second entry would put its key into the
    // update twice.
    if (!missions->NeedUpdateDB()) _stores.emplace_back(missions, missions->Revision());
  }
  JsonValue::Members ToUpdate() const {
    JsonValue::Members children;
    for (auto& [store, revision] : _stores) {
      children.emplace_back("/" + store->KeyDB(), store->ToDB());
      for (auto& [key, records] : store->MoreToDB()) children.emplace_back("/" + key, records);
    }
    return children;
  }
  // Call this only after a successful write. With revision 7 noted at the start and the store at 8
  // by now, ClearUpdateDB gets 7 and can tell that something newer is unsaved.
  void MarkWritten() const {
    for (auto& [store, revision] : _stores) store->ClearUpdateDB(revision);
  }

private:
  std::vector<std::pair<Ref<RepositoryNeedUpdateDB>, int64_t>> _stores;
};

// A Server of 0 fits every server, otherwise 2 fits only 2. A missing record fits none, which
// keeps a save without an account out of the cloud.
bool IsAccountOn(int32_t server, const Ref<UserDataEntity>& user) {
  return user && (user->Server == 0 || user->Server == server);
}

std::string WholeSaveJson(const RepositoryStoreLocal& store) {
  std::string json = Json::Write(store), session = App::Device()->SessionProof();
  // The session goes in right after the opening brace: {"A":1} becomes {"Session":"...","A":1}.
  // The comma behind it relies on the store writing at least one field.
  if (!session.empty()) json.insert(1, JsonValue(sessionKey).Write() + ":" + JsonValue(session).Write() + ",");
  return json;
}
}  // namespace

DB_UserDataUseCase::DB_UserDataUseCase()
    : _db(App::Firebase()->Database()),
      _server(_db->Server()),
      _root(_db->GetCollection(Collection)),
      _root_backup(_db->GetCollection(CollectionBackup)) {}

/// Null where the stores hold no account of this server: before a login, or after the player has chosen another one.
Ref<RepositoryStoreLocal> DB_UserDataUseCase::SaveLocally() const {
  if (!IsAccountOn(_server, App::Repository()->User()->Get())) return nullptr;
  auto store = New<RepositoryStoreLocal>();
  store->UpdateWithSave();
  return store;
}

Task<bool> DB_UserDataUseCase::SaveAsync(bool isShowConnect) {
  std::string uid = UserAccount::Load()->Uid;
  auto store = SaveLocally();
  if (!store || uid.empty()) co_return false;
  // Taken before the first wait, so that the noted revisions belong to the same state as the JSON
  // that is written.
  PendingChanges changes;
  bool isWritten = co_await _db->SetJsonAsync(_root.Child(uid), WholeSaveJson(*store), isShowConnect);
  if (isWritten) changes.MarkWritten();
  // The flush runs even if the cloud didn't take the save. TellAsync stands left of the &&, so it
  // also runs when the flush has failed.
  const bool isOnDevice = SaveDataManager::Store().Flush();
  co_return co_await TellAsync(SaveKind::Record, isWritten, isShowConnect) && isOnDevice;
}

Task<bool> DB_UserDataUseCase::SaveNeedUpdates(bool isShowConnect) {
  std::string uid = UserAccount::Load()->Uid;
  auto store = SaveLocally();
  if (!store || uid.empty()) co_return false;
  PendingChanges changes;
  JsonValue::Members children = changes.ToUpdate();
  // These come from the gathered save rather than from PendingChanges, so they go along each time,
  // changed or not. Records pass through text into a JsonValue, the form that an update takes.
  children.emplace_back("/SaveTs", store->SaveTs);
  children.emplace_back("/Logins", JsonValue::Read(Json::Write(store->Logins)));
  children.emplace_back("/Raid", JsonValue::Read(Json::Write(*store->Raid)));
  children.emplace_back("/OpenChoice", store->OpenChoice);
  children.emplace_back("/RaidReward", store->RaidReward);
  children.emplace_back("/OpenEntry", store->OpenEntry);
  children.emplace_back("/OpenCoupons", store->OpenCoupons);
  children.emplace_back("/LeagueResult", store->LeagueResult);
  children.emplace_back("/AutoSkill", store->AutoSkill);
  children.emplace_back("/AutoDash", store->AutoDash);
  children.emplace_back("/Away", JsonValue::Read(Json::Write(*store->Away)));
  if (std::string session = App::Device()->SessionProof(); !session.empty()) children.emplace_back(sessionKey, session);
  bool isWritten = co_await _db->UpdateChildAsync(_root.Child(uid), std::move(children), isShowConnect);
  if (isWritten) changes.MarkWritten();
  co_return co_await TellAsync(SaveKind::Parts, isWritten, isShowConnect);
}

Task<bool> DB_UserDataUseCase::SaveGains() {
  return NetworkErrorHandler::AwaitSave([this](bool isShown) { return SaveNeedUpdates(isShown); });
}

// Writes straight through the reference instead of _db, so it neither joins the queue of waiting
// writes nor shows the indicator. It replaces the whole save and puts this device's session into
// it.
Task<bool> DB_UserDataUseCase::PassOnAsync(Ref<RepositoryStoreLocal> save) {
  const std::string uid = UserAccount::Load()->Uid;
  if (uid.empty() || !IsAccountOn(_server, save->UserData)) co_return false;
  co_return co_await _root.Child(uid).SetJsonAsync(WholeSaveJson(*save)) == WriteResult::Done;
}

Task<> DB_UserDataUseCase::SendSavedAsync() {
  co_await WhenAny(PassOnAsync(RepositoryStoreLocal::Load()), Delay(longestNotice, Clock::Real));
}

Task<bool> DB_UserDataUseCase::SaveBackupAsync(bool isShowConnect) {
  auto account = UserAccount::Load();
  auto store = RepositoryStoreLocal::Load();
  if (account->Uid.empty() || account->Device.empty() || !IsAccountOn(_server, store->UserData)) co_return false;
  co_return co_await _db->SetDataAsync(_root_backup.Child(account->Uid).Child(account->Device), store, isShowConnect);
}

DatabaseReference DB_UserDataUseCase::Handover() const {
  return _root_backup.Child(UserAccount::Load()->Uid).Child("Handover");
}

Task<bool> DB_UserDataUseCase::HandOverAsync() {
  auto store = SaveLocally();
  if (!store) co_return false;
  co_return co_await Handover().SetJsonAsync(WholeSaveJson(*store)) == WriteResult::Done;
}

Task<Ref<RepositoryStoreLocal>> DB_UserDataUseCase::ReceiveAsync() {
  const Connecting connecting;
  if (App::Device()->SessionProof().empty()) co_return nullptr;
  const auto login = co_await New<DB_DeviceCheckUseCase>()->GetStatusAsync();
  // Null would tell the caller that there is nothing to take over, so an unreadable mark has to
  // throw.
  if (!login) throw PlatformError("the mark of this login can't be read");
  if (login->Before.empty()) co_return nullptr;
  Ref<RepositoryStoreLocal> save;
  // Serves both the listener and the later read. A node from any login but the one just replaced
  // leaves save null, so the wait goes on.
  auto take = [&](const DatabaseSnapshot& node) {
    if (node.Child(sessionKey).Value() == JsonValue(login->Before))
      save = SDKFirebaseDatabase::Decode<RepositoryStoreLocal>(node);
  };
  {
    // The block bounds the listener's life, since take writes into save by reference. The wait
    // ends with the save or after 5 seconds.
    const auto listener = Handover().OnValue(take);
    co_await WhenAny(Until([&] { return bool(save); }), Delay(longestHandover, Clock::Real));
  }
  // One plain read decides what the silence meant: no fitting node leads to null, a dead line
  // makes ReadAsync throw.
  if (!save) take(co_await _db->ReadAsync(Handover()));
  if (!save || !save->UserData) co_return nullptr;
  // For whichever device comes next; also for this one, should it be closed before it has saved anything.
  if (co_await PassOnAsync(save)) co_await Handover().RemoveAsync();
  co_return save;
}

Task<Ref<RepositoryStoreLocal>> DB_UserDataUseCase::GetAsync() {
  DatabaseSnapshot node = co_await _db->ReadAsync(_root.Child(UserAccount::Load()->Uid));
  // No node means that there is no save yet, while a node without an account record throws, lest a
  // damaged save be taken for none.
  if (!node.Exists()) co_return nullptr;
  auto store = SDKFirebaseDatabase::Decode<RepositoryStoreLocal>(node);
  if (!store || !store->UserData) throw DataError("the save in the cloud has no account record");
  co_return store;
}

Task<List<ServerAccount>> DB_UserDataUseCase::GetServerAccounts() {
  DatabaseSnapshot node = co_await _db->ReadAsync(_db->Root().Child("account").Child(UserAccount::Load()->Uid));
  List<ServerAccount> accounts;
  for (auto& [key, nick] : node.ToMap()) {
    // A key that is no number is passed over: "2" gives server 2, "old" gives nothing.
    if (auto server = ParseInt32(key)) accounts.Add({*server, nick.ToString()});
  }
  co_return accounts;
}

Task<bool> DB_UserDataUseCase::DataResetAsync() {
  auto place = _db->Root().Child("reset_user").Child(UserAccount::Load()->Uid);
  co_return co_await _db->SetDataAsync(place, App::Ntp()->UnixTimeMs(), true);
}

Task<> DB_UserDataUseCase::DifferentLinkUserAsync(std::string oldUser) {
  auto user = App::Firebase()->Auth()->CurrentUser();
  if (!user) co_return;
  auto mark = New<DifferentLinkUser>();
  mark->OldUserId = std::move(oldUser);
  co_await _db->SetDataAsync(_db->Root().Child("different_link_user").Child(user->Id), mark, true);
}

/*
 * Commands for the account arrive through a database listener and wait in `_list` until
 * `ExecuteAsync` runs them one after another on the player's model. The stamps in that model
 * decide whether a command still has to run, so one delivered again after a later login has no
 * second effect. `Initialize` has to come before `On`, which does nothing without a root.
 */
#include "domain/session/DoctorManager.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"

namespace {
bool IsDoctorDisabled() { return App::Firebase()->Remote()->GlobalInt()->DisableDoctor == 1; }
}  // namespace

void DoctorManager::Initialize(Ref<SDKFirebaseDatabase> db) {
  // The listener fills `_list`, so it goes before the root and the list are replaced.
  ReleaseEvent();
  _db = std::move(db);
  _root = _db->GetCollection("doctor").Child(UserAccount::Load()->Uid);
  _list.Clear();  // they may have been meant for another account, or another server
}

void DoctorManager::Start() {
  if (!IsDoctorDisabled()) On();
}

void DoctorManager::On() {
  if (!_root || _listener) return;
  _listener = _root->OnChildAdded([this](auto& child) {
    if (auto command = SDKFirebaseDatabase::Decode<Entity>(child)) _list.Set(child.Key(), command);
  });
}

bool DoctorManager::IsWatch() const { return _instant.Contains("WatchLog"); }

Task<> DoctorManager::ExecuteAsync(Ref<UserDataModel> user) {
  if (IsDoctorDisabled()) co_return;
  // Walks a copy, since both `Remove` and the listener change `_list` while a command is awaited.
  for (auto& [key, command] : _list.Copy()) {
    // Taken out first: another call may come while a log is uploaded.
    if (_list.Remove(key)) co_await RunAsync(key, command, user);
  }
}

Task<> DoctorManager::RunAsync(std::string key, Ref<Entity> command, Ref<UserDataModel> user) {
  const std::string& name = command->T;
  // For key "k1" on device "A" the stamp of a SaveLog is "k1A", so device "B" still runs it; any
  // other command is stamped "k1" and runs once for the account.
  std::string stamp = name == "SaveLog" ? key + UserAccount::Load()->Device : key;  // each device has a log of its own
  if (user->DoctorStamp().Contains(stamp)) co_return;

  if (name == "RemoveRank" || name == "RemoveRankAll") user->ClearRankRecord();
  if (name == "RemoveRankAll") user->ClearDifficultyRecord();
  if (name == "RemoveWorldRecord") user->RemoveWorldRecord();
  if (name == "SaveLog") co_await New<DB_LogUseCase>()->SaveAsync(true, true);
  if (name == "WatchLog") _instant.Set(key, command);

  // Stamped only after the work: an upload that throws leaves no stamp behind.
  user->AddDoctorStamp(stamp);
  New<UserDataUseCase>()->Update(user);
  New<UserLogUseCase>()->Log(E_LogEvent::ExecuteDoctor, name);
}

/*
 * Stores one time per user id, with 0 standing for none. `Stamp` and `Clear` share `WriteAsync`,
 * which does nothing without a user id.
 */
#include "domain/cloud/account/DB_OfflineUseCase.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"

DB_OfflineUseCase::DB_OfflineUseCase() : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

Task<> DB_OfflineUseCase::Stamp(int64_t time) {
  // While the remote check is on, a time is written just when the network clock is valid. `Clear`
  // skips this test, since 0 needs no clock.
  if (App::Firebase()->Remote()->CheckOfflineNetwork() && !App::Ntp()->IsValid()) co_return;
  co_await WriteAsync(time);
}

Task<> DB_OfflineUseCase::Clear() { return WriteAsync(0); }

Task<> DB_OfflineUseCase::WriteAsync(int64_t time) {
  std::string uid = UserAccount::Load()->Uid;
  if (!uid.empty()) co_await _db->SetDataAsync(_root.Child(uid), time, false);
}

Task<int64_t> DB_OfflineUseCase::GetOffTime() { return GetOffTime(UserAccount::Load()->Uid); }

Task<int64_t> DB_OfflineUseCase::GetOffTime(std::string uid) {
  try {
    DatabaseSnapshot node = co_await _db->ReadAsync(_root.Child(uid));
    auto* time = node.Value().As<int64_t>();
    // A missing value or one of another type reads as 0, like a failed read below; cancellation
    // alone is passed on.
    co_return time ? *time : 0;
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    co_return 0;
  }
}

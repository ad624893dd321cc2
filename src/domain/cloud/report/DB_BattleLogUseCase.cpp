/*
 * Writes the damage log of a battle below the player's uid and deletes all of that player's logs
 * at once; without a uid, both do nothing.
 */
#include "domain/cloud/report/DB_BattleLogUseCase.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "platform/PlatformError.h"

DB_BattleLogUseCase::DB_BattleLogUseCase() : _db(App::Firebase()->Database()), _root(_db->GetCollection(Collection)) {}

Task<> DB_BattleLogUseCase::UpdateAsync(Ref<BattleLogSet> logset) {
  std::string uid = UserAccount::Load()->Uid;
  // `Push` gives each set a key of its own, so earlier battles are kept.
  if (!uid.empty()) co_await _db->SetDataAsync(_root.Child(uid).Push(), logset, true);
}

Task<> DB_BattleLogUseCase::RemoveAsync() {
  std::string uid = UserAccount::Load()->Uid;
  if (uid.empty()) co_return;
  if (co_await _root.Child(uid).RemoveAsync() != WriteResult::Done) throw PlatformError("the battle logs stay");
}

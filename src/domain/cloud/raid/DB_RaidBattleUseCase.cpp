#include "domain/cloud/raid/DB_RaidBattleUseCase.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "master/define/StageEnums.h"
#include "platform/PlatformError.h"
#include "platform/database/Database.h"

DB_RaidBattleUseCase::DB_RaidBattleUseCase()
    : _db(App::Firebase()->Database()), _rootRef(_db->GetRaidRoot().Child(Collection)) {}

Task<bool> DB_RaidBattleUseCase::BattleStart(std::string roomId, int32_t index) {
  auto log = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Start, index);
  return _db->SetDataAsync(GetBattleReference(roomId).Push(), log, true);
}

Task<bool> DB_RaidBattleUseCase::BattleResult(std::string roomId, std::string key, Ref<DataRaidBattleNodeLog> log) {
  const DatabaseReference entry = GetBattleReference(roomId).Child(key);
  // A line that comes back only for the read says nothing about the write before it.
  for (int32_t tries = 0; tries < 2; ++tries) {
    if (co_await _db->SetDataAsync(entry, log, false)) co_return true;
    if (!_db->Database()->IsAnswering()) throw PlatformError("nobody takes the result of a raid's battle");
    // Each is taken once: the server may have it, where only its answer was lost.
    if ((co_await entry.GetAsync()).Exists()) co_return true;
  }
  co_return false;
}

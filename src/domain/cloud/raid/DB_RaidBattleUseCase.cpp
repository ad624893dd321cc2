#include "domain/cloud/raid/DB_RaidBattleUseCase.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "master/define/StageEnums.h"

DB_RaidBattleUseCase::DB_RaidBattleUseCase()
    : _db(App::Firebase()->Database()), _rootRef(_db->GetRaidRoot().Child(Collection)) {}

Task<bool> DB_RaidBattleUseCase::BattleStart(std::string roomId, int32_t index) {
  auto log = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Start, index);
  return _db->SetDataAsync(GetBattleReference(roomId).Push(), log, true);
}

Task<bool> DB_RaidBattleUseCase::BattleResult(std::string roomId, std::string key, Ref<DataRaidBattleNodeLog> log) {
  const DatabaseReference entry = GetBattleReference(roomId).Child(key);
  if (co_await _db->SetDataAsync(entry, log, true)) co_return true;
  // Each is taken once: the server may have it, where only its answer was lost.
  co_return bool(co_await _db->GetDataAsync<DataRaidBattleNodeLog>(entry));
}

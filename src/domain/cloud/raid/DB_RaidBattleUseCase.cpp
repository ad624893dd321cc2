#include "domain/cloud/raid/DB_RaidBattleUseCase.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/session/NetworkErrorHandler.h"
#include "master/define/StageEnums.h"

DB_RaidBattleUseCase::DB_RaidBattleUseCase()
    : _db(App::Firebase()->Database()), _rootRef(_db->GetRaidRoot().Child(Collection)) {}

Task<bool> DB_RaidBattleUseCase::BattleStart(std::string roomId, int32_t index) {
  return BattleResult(std::move(roomId), New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Start, index));
}

Task<bool> DB_RaidBattleUseCase::BattleResult(std::string roomId, Ref<DataRaidBattleNodeLog> log) {
  const bool isWritten = co_await _db->SetDataAsync(GetBattleReference(roomId).Push(), log, true);
  co_return co_await NetworkErrorHandler::CheckSaveAsync(NetworkErrorHandler::SaveKind::Record, isWritten);
}

/*
 * Looks up one player's changes of name below the given server's node and turns each entry into a
 * record. An entry without a name or a numeric time ends the whole call, so no partial list comes
 * back.
 */
#include "domain/cloud/database/DB_AdminUseCase.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "engine/data/DataError.h"

DB_AdminUseCase::DB_AdminUseCase() : _db(App::Firebase()->Database()) {}

Task<List<Ref<ChangeNickLog>>> DB_AdminUseCase::GetChangNickLog(int32_t server, std::string uid) {
  DatabaseSnapshot node =
      co_await _db->ReadAsync(_db->Root().Child(std::to_string(server)).Child("change_nick").Child(uid));
  List<Ref<ChangeNickLog>> logs;
  for (auto& [key, entry] : node.ToMap()) {
    if (entry["from"].IsNull() || entry["to"].IsNull() || !entry["time"].As<int64_t>()) {
      throw DataError("the change of name " + key + " is incomplete");
    }
    auto log = New<ChangeNickLog>();
    log->from = entry["from"].ToString();
    log->to = entry["to"].ToString();
    log->time = entry["time"].ToInteger();
    logs.Add(log);
  }
  co_return logs;
}

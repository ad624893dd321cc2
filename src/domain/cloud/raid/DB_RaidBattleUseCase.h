#pragma once
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;
struct DataRaidBattleNodeLog;

/// Appends to the log of a raid's battles, which all its members watch.
class DB_RaidBattleUseCase : public Object {
public:
  static constexpr const char* Collection = "RaidBattle";

  DB_RaidBattleUseCase();

  DatabaseReference GetBattleReference(const std::string& roomid) const { return _rootRef.Child(roomid); }
  /// False where the database hasn't taken it.
  Task<bool> BattleStart(std::string roomId, int32_t index);
  /// The key is one from `Push`: told twice under the same, a result still counts once. False where the database
  /// refuses it. Throws where nobody answers.
  Task<bool> BattleResult(std::string roomId, std::string key, Ref<DataRaidBattleNodeLog> log);

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _rootRef;
};

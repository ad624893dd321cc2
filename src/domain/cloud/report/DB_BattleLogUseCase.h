#pragma once
#include "domain/cloud/report/BattleLogSet.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// Keeps the damage logs of the player's battles in the cloud.
class DB_BattleLogUseCase : public Object {
public:
  static constexpr const char* Collection = "battle_log";

  DB_BattleLogUseCase();

  Task<> UpdateAsync(Ref<BattleLogSet> logset);
  /// Throws where they stay.
  Task<> RemoveAsync();

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};

#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Task.h"

class SDKFirebaseDatabase;

struct ChangeNickLog : Record {
  std::string from, to;
  int64_t time = 0;
  FIELDS(from, to, time)
};

/// What the support looks up about a player.
class DB_AdminUseCase : public Object {
public:
  DB_AdminUseCase();

  /// Throws where the read fails or an entry is incomplete.
  Task<List<Ref<ChangeNickLog>>> GetChangNickLog(int32_t server, std::string uid);

private:
  Ref<SDKFirebaseDatabase> _db;
};

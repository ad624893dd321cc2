#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// The player's entries on the boards of the boss who doesn't die: that of their server, and the one of all servers.
/// Without an account nothing is written.
class DB_UserNoDieBossScoreUseCase : public Object {
public:
  static constexpr const char* Collection = "user_nodieboss_score";

  struct Entity : Record {
    std::string Nick;
    int32_t Level = 0, HeroId = 0;
    int64_t Score = 0;
    int64_t Ts = 0;  ///< Unix ms.
    int32_t Server = 0, Kill = 0, Season = 0;
    FIELDS(Nick, Level, HeroId, Score, Ts, Server, Kill, Season)
  };

  DB_UserNoDieBossScoreUseCase();

  static int64_t GetScore(int32_t killCount, float levelBonus, int64_t score);

  /// False where a board hasn't taken it.
  Task<bool> UpdateAsync(int32_t level, int64_t score, int32_t killCount);
  /// The entry on the board of all servers stays. Throws where the cloud doesn't take it.
  Task<> RemoveAsync();

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root, _root_global;
};

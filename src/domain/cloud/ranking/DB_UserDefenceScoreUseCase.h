#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// The player's entry on the board of the defence dungeon, where any score of a higher level beats all of a lower one.
/// Without an account nothing is written.
class DB_UserDefenceScoreUseCase : public Object {
public:
  static constexpr const char* Collection = "user_defence_score";
  static constexpr int64_t LevelScoreBase = 1'000'000'000;

  struct Entity : Record {
    std::string Nick;
    int32_t Level = 0, HeroId = 0;
    int64_t Score = 0;
    int64_t Ts = 0;  ///< Unix ms.
    int32_t Season = 0;
    FIELDS(Nick, Level, HeroId, Score, Ts, Season)
  };

  DB_UserDefenceScoreUseCase();

  static int64_t GetScore(int64_t level, int64_t score) { return score + level * LevelScoreBase; }
  static int32_t GetLevel(int64_t score) { return score < 1 ? 0 : int32_t(score / LevelScoreBase); }
  static std::string GetScoreText(int64_t score);

  /// False where the board hasn't taken it.
  Task<bool> UpdateAsync(int32_t level, int64_t score);
  /// Throws where the cloud doesn't take it.
  Task<> RemoveAsync();

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};

#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class DataRank;
class DataWorld;
class SDKFirebaseDatabase;
class UserBestStage;

/// The player's entry on the stage ladder. Its score packs world, stage, clear and kills, so that a greater one is
/// better. Without an account nothing is written.
class DB_UserStageScoreUseCase : public Object {
public:
  static constexpr const char* Collection = "user_stage_score";

  struct Entity : Record {
    std::string Nick;
    int32_t HeroId = 0;
    int64_t Score = 0;
    int32_t Season = 0;
    int64_t Ts = 0;  ///< Unix ms.
    FIELDS(Nick, HeroId, Score, Season, Ts)
  };
  struct Parts {
    int32_t World, StageIndex;
    bool IsClear;
    int32_t Kill;
    bool operator==(const Parts&) const = default;
  };

  DB_UserStageScoreUseCase();

  /// Holds stages below 100 and kills below 100,000.
  static int64_t GetScore(int32_t world, int32_t index, int32_t kill, bool isClear);
  static int64_t GetScore(const Ref<DataWorld>& data, int32_t kill, bool isClear);
  static Parts ParsingScore(int64_t score);
  /// The score as a ranking shows it.
  static std::string GetScoreText(int64_t score);

  Ref<Entity> ConvertEntity(const Ref<UserBestStage>& stage) const;
  Task<bool> UpdateAsync(Ref<UserBestStage> season);
  Task<bool> UpdateAsync(int32_t world, int32_t stage, int32_t kill, bool isClear, int32_t season);
  /// The record of a difficulty isn't sent: the server finds it in the player's save.
  Task<> UpdateAllAsync(Ref<UserBestStage> season, Ref<UserBestStage> difficulty);
  /// Null where the player has no entry. Throws where the cloud can't be read.
  Task<Ref<DataRank>> GetScoreAsync();
  Task<> RemoveAsync();

private:
  Task<bool> WriteAsync(Ref<Entity> entity);

  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};

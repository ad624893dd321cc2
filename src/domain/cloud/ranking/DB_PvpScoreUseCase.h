#pragma once
#include "engine/core/List.h"
#include "platform/database/DatabaseReference.h"

class DataPVPScore;
class SDKFirebaseDatabase;
struct DataPVPScoreDTO;
struct PvpRankScoreList;

/// The league's weekly scores in the cloud, and the ranking that the server makes of them. Without year and week an
/// operation means the present week.
class DB_PvpScoreUseCase : public Object {
public:
  static constexpr const char* Collection = "pvp_score";

  DB_PvpScoreUseCase();

  /// A blank one where none is stored. Throws where the cloud can't be read: a blank one, written back, would wipe the
  /// week.
  Task<Ref<DataPVPScore>> GetPvpScoreAsync(std::string appuid);
  Task<Ref<DataPVPScore>> GetPvpScoreAsync(std::string appuid, int32_t year, int32_t week);
  /// False where the write has failed. Super users write nothing.
  Task<bool> SetPvpScoreAsync(std::string appuid, int32_t year, int32_t week, Ref<DataPVPScoreDTO> dto);

  /// The best players, the highest score last, and the player's own row. Throws where the cloud can't be read.
  Task<Ref<PvpRankScoreList>> GetPvpScoreTopRakingAsync();
  Task<Ref<PvpRankScoreList>> GetPvpScoreTopRakingAsync(int32_t year, int32_t week);

  /// "year_2026/week_007"
  static std::string WeekPath(int32_t year, int32_t week);

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root, _rank_root;
};

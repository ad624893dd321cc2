#pragma once
#include <string>
#include <utility>

#include "domain/data/social/DataRank.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

enum class E_Ranking : int32_t;
enum class E_TIMESTAMP : int32_t;

/// The rankings as the screens show them. Each is kept on the device and read anew from the cloud when its time stamp
/// is due.
class RankingUseCase : public Object {
public:
  /// The best players, and the player's own row, which is null for one who isn't ranked.
  using Standings = std::pair<List<Ref<DataRank>>, Ref<DataRank>>;

  /// `isGlobal` asks for the ranking over all servers. Where the cloud can't be read, what was kept, but nothing where
  /// `forceServer` asks for the present one.
  Task<Standings> GetTopRank(E_Ranking ranking, bool isGlobal, bool forceServer);
  Task<Ref<DataRank>> GetMyRank(E_Ranking ranking, bool isGlobal);

  List<Ref<DataRank>> GetLocal(E_Ranking ranking) const;
  Ref<DataRank> GetLocalMyRank(E_Ranking ranking) const;
  void SetLocal(E_Ranking ranking, const List<Ref<DataRank::DTO>>& ranks) const;
  void SetLocal(E_Ranking ranking, const Ref<DataRank::DTO>& rank) const;

  static E_TIMESTAMP GetTimeStamp(E_Ranking ranking);
  static std::string GetCollection(E_Ranking ranking);

  // These write a row's score as text, and give back what they were given. A row may be null.
  static Ref<DataRank> SetStageRankDisplay(Ref<DataRank> rank);
  static List<Ref<DataRank>> SetStageRankDisplay(List<Ref<DataRank>> ranks);
  static Ref<DataRank> SetDefenceRankScore(Ref<DataRank> rank);
  static List<Ref<DataRank>> SetDefenceRankScore(List<Ref<DataRank>> ranks);

private:
  Task<Ref<DataRank>> ReadMyRankAsync(E_Ranking ranking, bool isGlobal);
};

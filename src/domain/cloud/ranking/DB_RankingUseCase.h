#pragma once
#include "engine/core/List.h"
#include "platform/database/DatabaseReference.h"

class DataRank;
class SDKFirebaseDatabase;

/// Reads one ranking that the server has made: that of the player's game server, or the one over all of them.
class DB_RankingUseCase : public Object {
public:
  DB_RankingUseCase(const std::string& collection, bool isGlobal);

  /// The best first; empty where the read fails.
  Task<List<Ref<DataRank>>> GetTopRakingAsync(int32_t count);

  // For what is kept on the device: these throw where the read fails.
  /// As many as a ranking shows, the best first.
  Task<List<Ref<DataRank>>> ReadTopAsync();
  /// Null for a player who isn't ranked.
  Task<Ref<DataRank>> GetMyRankAsync();

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
  bool _isGlobal;
};

/*
 * Reads one ranking, either from the game server's own collection or from the one shared by all
 * servers, and turns its rows into `DataRank` objects. The constructor settles which, and the
 * reads then work on the same root. They differ in how a failure shows: `GetTopRakingAsync` gives
 * an empty list, while the other two throw, so that a failure isn't kept as a result.
 */
#include "domain/cloud/ranking/DB_RankingUseCase.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/social/DataRank.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
List<Ref<DataRank>> RanksOf(const Map<std::string, Ref<DataRank::DTO>>& rows) {
  List<Ref<DataRank>> ranks;
  for (auto& [uid, row] : rows) ranks.Add(New<DataRank>(uid, row));
  return ranks;
}
}  // namespace

DB_RankingUseCase::DB_RankingUseCase(const std::string& collection, bool isGlobal)
    : _db(App::Firebase()->Database()),
      _root(isGlobal ? _db->Root().Child("union").Child(collection) : _db->GetCollection(collection)),
      _isGlobal(isGlobal) {}

Task<List<Ref<DataRank>>> DB_RankingUseCase::GetTopRakingAsync(int32_t count) {
  co_return RanksOf(co_await _db->GetDataListAsync<DataRank::DTO>(_root.OrderByChild("Rank").LimitToFirst(count)));
}

Task<List<Ref<DataRank>>> DB_RankingUseCase::ReadTopAsync() {
  const int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_RANKING_COUNT);
  // Rank 1 is the best, so here the first rows are wanted, not the last.
  const DatabaseSnapshot top = co_await _db->ReadAsync(_root.OrderByChild("Rank").LimitToFirst(count));
  co_return RanksOf(SDKFirebaseDatabase::DecodeList<DataRank::DTO>(top));
}

Task<Ref<DataRank>> DB_RankingUseCase::GetMyRankAsync() {
  std::string uid = Ranker::Uid();
  if (uid.empty()) co_return nullptr;
  // The shared ranking adds the server to the key: uid "abc" on server "s1" is looked up as
  // "abc_s1".
  std::string key = _isGlobal ? Format("{0}_{1}", uid, _db->Server()) : uid;
  auto row = SDKFirebaseDatabase::Decode<DataRank::DTO>(co_await _db->ReadAsync(_root.Child(key)));
  co_return row ? New<DataRank>(uid, row) : nullptr;
}

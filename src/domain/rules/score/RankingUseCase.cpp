/*
 * Serves rankings from the device's cache or the cloud. `PlaceOf` ties each ranking to its
 * collection, time stamp and two cache fields, and the other functions go through it. A cloud read
 * writes the rows to the cache and gives them their score text; a `PlatformError` falls back to
 * what was kept. Only `GetTopRank` renews the time stamp, once both the list and the player's own
 * row have arrived.
 */
#include "domain/rules/score/RankingUseCase.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/ranking/DB_RankingUseCase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/userdata/save/RankingLocalCacheSaveData.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/MissionEnums.h"
#include "platform/PlatformError.h"

namespace {
/// Where one ranking is found: in the cloud, among the time stamps, on the device.
struct RankingPlace {
  const char* Collection;
  E_TIMESTAMP Stamp;
  // Pointers to members let the same code load and save any ranking's fields.
  List<Ref<DataRank::DTO>> RankingLocalCacheSaveData::* Top;
  Ref<DataRank::DTO> RankingLocalCacheSaveData::* Mine;
};

RankingPlace PlaceOf(E_Ranking ranking) {
  using Cache = RankingLocalCacheSaveData;
  switch (ranking) {
    case E_Ranking::Defence:
      return {"ranked_defence", E_TIMESTAMP::RANKING_DEFENCE, &Cache::DefenceRaw, &Cache::DefenceMyRankRaw};
    case E_Ranking::NoDieBoss:
      return {"ranked_nodieboss", E_TIMESTAMP::RANKING_NODIEBOSS, &Cache::NoDieBossRaw, &Cache::NoDieBossMyRankRaw};
    case E_Ranking::StageHard:
      return {"ranked_stage_difficulty/1", E_TIMESTAMP::RANKING_STAGE_DIFFICULTY, &Cache::StageHardRaw,
              &Cache::StageHardMyRankRaw};
    // Any value without a case of its own shares the stage ranking's collection, stamp and cache.
    default: return {"ranked_stage", E_TIMESTAMP::RANKING_STAGE, &Cache::StageRaw, &Cache::StageMyRankRaw};
  }
}

// A ranking that is neither stage nor defence keeps the text its row came with. Null passes
// through.
Ref<DataRank> WithScoreText(E_Ranking ranking, Ref<DataRank> rank) {
  if (ranking == E_Ranking::Stage || ranking == E_Ranking::StageHard) return RankingUseCase::SetStageRankDisplay(rank);
  return ranking == E_Ranking::Defence ? RankingUseCase::SetDefenceRankScore(rank) : rank;
}

bool IsRankingDue(E_Ranking ranking) { return New<UserTimeStampUseCase>()->IsDue(PlaceOf(ranking).Stamp); }

Ref<DB_RankingUseCase> CloudRanking(E_Ranking ranking, bool isGlobal) {
  return New<DB_RankingUseCase>(PlaceOf(ranking).Collection, isGlobal);
}
}  // namespace

E_TIMESTAMP RankingUseCase::GetTimeStamp(E_Ranking ranking) { return PlaceOf(ranking).Stamp; }

std::string RankingUseCase::GetCollection(E_Ranking ranking) { return PlaceOf(ranking).Collection; }

Task<RankingUseCase::Standings> RankingUseCase::GetTopRank(E_Ranking ranking, bool isGlobal, bool forceServer) {
  const auto kept = forceServer ? Standings() : Standings(GetLocal(ranking), GetLocalMyRank(ranking));
  // An empty list counts as not kept and is read even before the stamp is due. With `forceServer`,
  // `kept` is empty too, so the cloud is asked whenever there is a network.
  if ((!kept.first.empty() && !IsRankingDue(ranking)) || !ProjectUtil::IsNetworkable()) co_return kept;
  try {
    auto top = co_await CloudRanking(ranking, isGlobal)->ReadTopAsync();
    List<Ref<DataRank::DTO>> rows;
    // The text is set on the very objects in `top`, so the list returned below shows it as well.
    for (auto& rank : top) rows.Add(WithScoreText(ranking, rank)->Dto());
    SetLocal(ranking, rows);
    auto mine = co_await ReadMyRankAsync(ranking, isGlobal);

    // Comes last on purpose: if the player's own row fails to load, the new list is already cached
    // but the stamp stays as it was, so a ranking that was due is read again next time.
    New<UserTimeStampUseCase>()->Stamp(GetTimeStamp(ranking));
    co_return Standings(top, mine);
  } catch (const PlatformError&) {
    co_return kept;
  }
}

Task<Ref<DataRank>> RankingUseCase::GetMyRank(E_Ranking ranking, bool isGlobal) {
  // The stage rank is taken from the rank manager, without cache, stamp or cloud read here.
  if (ranking == E_Ranking::Stage) co_return App::Rank()->CurrentRankStage();
  const auto kept = GetLocalMyRank(ranking);
  if ((kept && !IsRankingDue(ranking)) || !ProjectUtil::IsNetworkable()) co_return kept;
  try {
    // Doesn't renew the stamp, because the list of the best hasn't been read and must stay due.
    co_return co_await ReadMyRankAsync(ranking, isGlobal);
  } catch (const PlatformError&) {
    co_return kept;
  }
}

Task<Ref<DataRank>> RankingUseCase::ReadMyRankAsync(E_Ranking ranking, bool isGlobal) {
  auto mine = co_await CloudRanking(ranking, isGlobal)->GetMyRankAsync();
  // Null is saved too, so that a player who is no longer ranked loses the old row.
  SetLocal(ranking, mine ? mine->Dto() : nullptr);
  co_return WithScoreText(ranking, mine);
}

List<Ref<DataRank>> RankingUseCase::GetLocal(E_Ranking ranking) const {
  List<Ref<DataRank>> ranks;
  // The unary `*` binds tighter than `.*`: the cache is dereferenced first, then the field is
  // picked from it.
  auto rows = *RankingLocalCacheSaveData::Load().*PlaceOf(ranking).Top;
  if (!rows) return ranks;
  for (auto& row : rows) ranks.Add(WithScoreText(ranking, New<DataRank>(row->Uid, row)));
  return ranks;
}

Ref<DataRank> RankingUseCase::GetLocalMyRank(E_Ranking ranking) const {
  auto row = *RankingLocalCacheSaveData::Load().*PlaceOf(ranking).Mine;
  return row ? WithScoreText(ranking, New<DataRank>(row->Uid, row)) : nullptr;
}

void RankingUseCase::SetLocal(E_Ranking ranking, const List<Ref<DataRank::DTO>>& ranks) const {
  // The whole cache is loaded, one field replaced and everything saved, which keeps the other
  // rankings' rows.
  auto cache = RankingLocalCacheSaveData::Load();
  *cache.*PlaceOf(ranking).Top = ranks;
  cache->Save();
}

void RankingUseCase::SetLocal(E_Ranking ranking, const Ref<DataRank::DTO>& rank) const {
  auto cache = RankingLocalCacheSaveData::Load();
  *cache.*PlaceOf(ranking).Mine = rank;
  cache->Save();
}

Ref<DataRank> RankingUseCase::SetStageRankDisplay(Ref<DataRank> rank) {
  if (!rank) return nullptr;
  rank->SetScoreString(DB_UserStageScoreUseCase::GetScoreText(rank->Score()));
  rank->SetCustomFontSize(42);
  return rank;
}

List<Ref<DataRank>> RankingUseCase::SetStageRankDisplay(List<Ref<DataRank>> ranks) {
  // The result can be dropped, since the row is changed in place.
  for (auto& rank : ranks) SetStageRankDisplay(rank);
  return ranks;
}

Ref<DataRank> RankingUseCase::SetDefenceRankScore(Ref<DataRank> rank) {
  if (rank) rank->SetScoreString(DB_UserDefenceScoreUseCase::GetScoreText(rank->Score()));
  return rank;
}

List<Ref<DataRank>> RankingUseCase::SetDefenceRankScore(List<Ref<DataRank>> ranks) {
  for (auto& rank : ranks) SetDefenceRankScore(rank);
  return ranks;
}

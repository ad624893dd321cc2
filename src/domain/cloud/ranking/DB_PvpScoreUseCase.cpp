/*
 * Reads and writes a player's weekly league score, and reads the ranking of a week together with
 * the player's own row. Scores and rankings lie in two collections, but both are addressed through
 * `WeekPath`, so a year and week mean the same in each. The overloads without a week take it from
 * the network clock and pass it on. Reads throw on failure, which keeps a missing record apart
 * from one that couldn't be fetched.
 */
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/league/DataPVPScore.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/session/NetworkErrorHandler.h"
#include "engine/core/Format.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

// Members are initialised in the order of their declaration, so `_db` has to stay declared before
// the two roots made from it.
DB_PvpScoreUseCase::DB_PvpScoreUseCase()
    : _db(App::Firebase()->Database()),
      _root(_db->GetCollection(Collection)),
      _rank_root(_db->GetCollection("ranked_pvp")) {}

std::string DB_PvpScoreUseCase::WeekPath(int32_t year, int32_t week) {
  // The week is padded to three digits, so that week 7 and week 12 sort rightly as text: week_007,
  // week_012. Another width would miss the nodes already stored.
  return Format("year_{0}/week_{1:D3}", year, week);
}

Task<Ref<DataPVPScore>> DB_PvpScoreUseCase::GetPvpScoreAsync(std::string appuid) {
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  return GetPvpScoreAsync(std::move(appuid), year, week);
}

Task<Ref<DataPVPScore>> DB_PvpScoreUseCase::GetPvpScoreAsync(std::string appuid, int32_t year, int32_t week) {
  auto node = co_await _db->ReadAsync(_root.Child(WeekPath(year, week)).Child(appuid));
  auto record = SDKFirebaseDatabase::Decode<DataPVPScore::DTO>(node);
  // Reached only after a read that succeeded. The blank record exists just in memory until
  // somebody passes it to `SetPvpScoreAsync`.
  if (!record) {
    record = New<DataPVPScore::DTO>(Ranker::Nick(), Ranker::StoredHeroId(Ranker::ShowsAppearance()));
    record->ts = App::Ntp()->UnixTimeMs();
  }
  co_return New<DataPVPScore>(appuid, record);
}

Task<bool> DB_PvpScoreUseCase::SetPvpScoreAsync(std::string appuid, int32_t year, int32_t week,
                                                Ref<DataPVPScoreDTO> dto) {
  // Answers true, so that the caller carries on as after a successful save.
  if (App::Firebase()->Remote()->IsSuperUser()) co_return true;
  const bool isWritten = co_await _db->SetDataAsync(_root.Child(WeekPath(year, week)).Child(appuid), dto, true);
  co_return co_await NetworkErrorHandler::CheckSaveAsync(NetworkErrorHandler::SaveKind::Record, isWritten);
}

Task<Ref<PvpRankScoreList>> DB_PvpScoreUseCase::GetPvpScoreTopRakingAsync() {
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  return GetPvpScoreTopRakingAsync(year, week);
}

Task<Ref<PvpRankScoreList>> DB_PvpScoreUseCase::GetPvpScoreTopRakingAsync(int32_t year, int32_t week) {
  auto ranking = _rank_root.Child(WeekPath(year, week));
  int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_RANKING_COUNT);
  // The database sorts upwards, so the highest scores are the last ones.
  auto best = SDKFirebaseDatabase::DecodeList<DataRank::DTO>(
      co_await _db->ReadAsync(ranking.OrderByChild("Score").LimitToLast(count)));
  List<Ref<DataRank::DTO>> rows;
  for (auto& [key, row] : best) {
    rows.Add(New<DataRank::DTO>(*row));
    rows.Last()->Uid = key;
  }

  std::string uid = Ranker::Uid();
  auto myRank = best.Get(uid);
  // A player outside the best costs a second read: with a count of 100, the one in place 250 is
  // fetched alone. The row stays null for somebody who isn't ranked.
  if (!myRank && !uid.empty())
    myRank = SDKFirebaseDatabase::Decode<DataRank::DTO>(co_await _db->ReadAsync(ranking.Child(uid)));
  co_return New<PvpRankScoreList>(year, week, rows, myRank);
}

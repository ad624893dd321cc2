/*
 * Follows one row of the stage ranking through a database listener and caches the top rankers
 * beside it. A login replaces the listener, reads the row once, then refreshes the top list. Later
 * changes come in through OnRowChanged, which publishes the rank and starts a delayed refresh
 * without waiting for it.
 */
#include "domain/cloud/ranking/RankManager.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_RankingUseCase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/data/social/DataRank.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "platform/database/DatabaseListener.h"

namespace {
constexpr const char* StageRanking = "ranked_stage";
constexpr int32_t TopRankerCount = 3;
constexpr double TopRankerSeconds = 60;

Ref<DataRank> StageRankOf(const std::string& uid, const Ref<DataRank::DTO>& row) {
  if (!row) return nullptr;
  auto rank = New<DataRank>(uid, row);
  rank->SetScoreString(DB_UserStageScoreUseCase::GetScoreText(rank->Score()));
  return rank;
}
}  // namespace

Task<> RankManager::InitializeAsync(std::string uid) {
  // An empty list also lifts the one-minute limit, so the new login reads the top rankers at once.
  _topRankers = {};
  _currentRankStage = nullptr;
  auto db = App::Firebase()->Database();
  auto row = db->GetCollection(StageRanking).Child(uid);
  if (_listener) _listener->Detach();
  // The local copy identifies this login. If the member differs after the wait, a later call has
  // taken over and this one must not store its row.
  auto listener = _listener = row.OnValue([this](const DatabaseSnapshot& changed) { OnRowChanged(changed); });

  auto first = co_await db->GetDataAsync<DataRank::DTO>(row);
  if (listener != _listener) co_return;  // somebody else has logged in since
  // What the listener has heard meanwhile is at least as new.
  if (!_currentRankStage) _currentRankStage = StageRankOf(uid, first);
  co_await UpdateTopRanker();
}

void RankManager::OnRowChanged(const DatabaseSnapshot& row) {
  if (!row.Exists()) _currentRankStage = nullptr;  // a new season ranks nobody yet
  auto rank = StageRankOf(row.Key(), SDKFirebaseDatabase::Decode<DataRank::DTO>(row));
  // A missing or undecodable row ends here: no rank is sent and no refresh is started.
  if (!rank) return;
  _subjectStageRank.Send(rank->Rank());
  _currentRankStage = rank;
  DelayUpdateTopRanker().Forget();
}

Task<> RankManager::UpdateTopRanker() {
  double now = Time::Now(Clock::Real);
  // After a read at second 100, a call at 130 returns and one at 160 reads again. An empty list is
  // never held back.
  if (!_topRankers.empty() && now - _topReadAt < TopRankerSeconds) co_return;
  // Set before the wait, so calls during a refresh of a filled list return instead of reading too.
  _topReadAt = now;
  auto ranking = New<DB_RankingUseCase>(StageRanking, false);
  _topRankers = co_await ranking->GetTopRakingAsync(TopRankerCount);
}

Task<> RankManager::DelayUpdateTopRanker() {
  co_await Delay(1, Clock::Real);
  co_await UpdateTopRanker();
}

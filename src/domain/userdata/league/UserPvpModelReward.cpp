#include "base/App.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "master/define/E_Localize.h"
#include "master/mission/RankRewardMaster.h"
#include "master/mode/PvpLeagueMaster.h"
#include "master/text/Localize.h"

namespace {
/// The last band serves all ranks that none names. Null where the table has no band.
Ref<RankRewardMaster> LeagueBand(int32_t rank) {
  auto bands = RankRewardMaster::By<&RankRewardMaster::rank_type>("TOP").Copy();
  auto own = bands.Where([](auto& band) { return band->Key == "PVP"; });  // rank events keep theirs in the same table
  if (!own.empty()) bands = own;
  if (bands.empty()) return nullptr;
  bands.SortBy([](auto& band) { return band->rank_min; });
  auto band = bands.Find([rank](auto& band) { return band->rank_min <= rank && rank <= band->rank_max; });
  return band ? band : bands.Last();
}

List<Ref<DataRewardItem>> GiveLeagueReward(int32_t rewardId, E_LogEvent event, const LogExtras& extras) {
  auto rewards = New<DataRewardGroup>(rewardId)->Rewards();
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())->Apply(rewards);
  New<UserLogUseCase>()->GetItem(event, rewards, extras);
  return rewards;
}
}  // namespace

Ref<PvpLeagueMaster> UserPvpModel::LeagueOf(int32_t score) {
  return PvpLeagueMaster::GetList().Find([score](auto& row) { return row->NextLeague > score; });
}

List<Ref<DataRewardItem>> UserPvpModel::GrantLeagueUp(int32_t scoreBefore, int32_t score) {
  auto league = LeagueOf(scoreBefore);
  if (!league || score < league->NextLeague) return {};
  return GiveLeagueReward(league->RewardId, E_LogEvent::LeagueUp, {league->Grade + 1});
}

/// The reward and its mark enter the save together, so that every copy of the save has both or neither. The cloud's
/// score is marked last, and only once the cloud has that save: marked earlier, it would deny the reward to a device
/// that goes on from the save before.
Task<> UserPvpModel::CheckRewardPreviousWeek(int32_t year, int32_t week) {
  auto league = New<UserPvpUseCase>();
  auto mark = [&] { return league->GetModel()->GetMyScore(year, week)->cache()->rewarded(); };
  auto isRewarded = [&] { return mark() == 1; };
  if (isRewarded()) co_return;

  auto cloud = New<DB_PvpScoreUseCase>();
  std::string uid = Ranker::Uid();
  auto score = co_await league->GetScoreAsync(year, week);
  if (isRewarded()) co_return;  // by another call meanwhile
  const bool isDone = score->rewarded() != 0 && mark() != DataPVPScoreDTO::Owed;
  if (isDone || score->score() < 1 || score->Results().empty()) {
    co_return SetMyScore(year, week, BlankScore());
  }
  auto myRank = (co_await cloud->GetPvpScoreTopRakingAsync(year, week))->myRank;
  auto band = myRank ? LeagueBand(myRank->Rank) : nullptr;
  if (!band || isRewarded() || App::Device()->HasEnded()) co_return;

  score->Rewarded();
  score->UpdateMyInfo();
  const auto stored = league->GetModel();  // this model is no part of it where it held no record when this was made
  league->Keep(stored, year, week, *score);
  stored->SetRearwarded(year, week);
  auto rewards = GiveLeagueReward(band->reward_id, E_LogEvent::LeagueResult, {myRank->Rank, band->reward_id});

  if (co_await IBattleProgress::Current().SaveToCloud()) {
    co_await cloud->SetPvpScoreAsync(uid, year, week, score->dto());
  }
  co_await IRuleWindows::Current().ShowRewardMulti(league->TakeLeagueUps(),
                                                   Localize::Get(E_Localize::RewardTitleLeagueUp), true);
  co_await IRuleWindows::Current().ShowRewardMulti(
      rewards, Localize::GetWithArgs(E_Localize::LeagueRewardTitle, myRank->Rank), true);
}

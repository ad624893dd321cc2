/*
 * Carries a league battle from booking to result, in the cloud and in the save. `SetReadyBattle`
 * books it before it begins, `SetPvpScoreAsync` notes the outcome and `TellResultAsync` sends that
 * on; a score that the cloud has accepted goes through `Keep`, which stores it and pays for
 * leagues passed. Two notes in `OpenClaim` bridge a kill or a lost answer: each is written before
 * the cloud is asked and dropped once it has answered. `GetScoreAsync` comes before any change to
 * the cloud's score, as it cancels unanswered bookings and fills in what the cloud lacks.
 */
#include "domain/userdata/league/UserPvpUseCase.h"

#include <sstream>
#include <tuple>

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/session/DeviceManager.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Format.h"

namespace {
/// Saves forget earlier weeks, and with them what they have paid.
bool IsThisOrLastWeek(int32_t year, int32_t week) {
  const DateTime now = App::Ntp()->UtcNow();
  const std::pair asked(year, week);
  return asked == ProjectUtil::GetLeagueTime(now) ||
         asked == ProjectUtil::GetLeagueTime(ProjectUtil::GetPreviousWeek(now));
}
}  // namespace

UserPvpUseCase::UserPvpUseCase() : _repository(App::Repository()->PVP()) {}

Ref<UserPvpModel> UserPvpUseCase::GetModel() const {
  auto entity = _repository->Get() ? _repository->Get() : New<UserPvpEntity>();
  if (!entity->MyScores) entity->MyScores = {};
  entity->MyScores.RemoveIf([](auto& score) { return !score; });

  // In the first two weeks of a year the numbers can't tell the last weeks of the year before from older ones.
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  if (entity->MyScores.size() >= 3 && week >= 3) {
    // In week 10 of 2024 this is 2024008, so weeks 8, 9 and 10 stay and week 7 goes.
    int32_t oldestKept = year * 1000 + week - 2;
    entity->MyScores.RemoveIf([=](auto& score) { return score->year * 1000 + score->week < oldestKept; });
  }
  return New<UserPvpModel>(entity);
}

void UserPvpUseCase::OweRewards(Ref<UserPvpEntity>& save, const Ref<UserPvpEntity>& other) {
  if (!other || !other->MyScores) return;
  if (!save) save = New<UserPvpEntity>();
  if (!save->MyScores) save->MyScores = {};
  for (auto& rewarded : other->MyScores.Where([](auto& week) { return week && week->dto && week->dto->rwd == 1; })) {
    auto week = save->MyScores.Find(
        [&](auto& own) { return own && own->dto && own->year == rewarded->year && own->week == rewarded->week; });
    if (week && week->dto->rwd == 1) continue;
    // A week that this save doesn't know is added without battles, only to carry the mark;
    // `IsRewardWaiting` accepts it without points.
    if (!week) save->MyScores.Add(week = New<MyScore>(rewarded->year, rewarded->week, New<DataPVPScoreDTO>()));
    week->dto->rwd = DataPVPScoreDTO::Owed;
  }
}

void UserPvpUseCase::Update(const Ref<UserPvpModel>& model) const { _repository->Set(model->ToEntity()); }

Task<Ref<DataPVPScore>> UserPvpUseCase::GetScoreAsync(int32_t year, int32_t week) const {
  auto cloud = New<DB_PvpScoreUseCase>();
  const std::string uid = Ranker::Uid();
  auto score = co_await cloud->GetPvpScoreAsync(uid, year, week);
  std::istringstream unanswered(OpenClaim::Find(OpenClaim::LeagueBooking));
  // Each number is the `ts` of a booking whose write was never confirmed; the cloud may hold it
  // although the battle didn't begin.
  for (int64_t booking = 0; unanswered >> booking;) score->Cancel(booking);
  if (score->Complete(*GetModel()->GetMyScore(year, week)->cache()))
    co_await cloud->SetPvpScoreAsync(uid, year, week, score->dto());
  co_return score;
}

Task<bool> UserPvpUseCase::CatchUpAsync(int32_t year, int32_t week) {
  co_await TellResultAsync();
  // The note outlives a failed write. Taking the cloud's score over now would put one without that
  // result into the save.
  if (!OpenClaim::Find(OpenClaim::LeagueResult).empty()) co_return false;
  const auto score = co_await GetScoreAsync(year, week);
  Keep(GetModel(), year, week, *score);
  co_return true;
}

void UserPvpUseCase::Keep(const Ref<UserPvpModel>& model, int32_t year, int32_t week, const DataPVPScore& score) {
  if (App::Device()->HasEnded()) return;  // the next login learns of it and is paid, here or elsewhere
  const auto own = model->GetMyScore(year, week);
  if (own->cache()->Results().empty() && !IsThisOrLastWeek(year, week)) return;
  const int32_t known = own->score();
  int32_t total = 0;
  for (auto& battle : score.Results()) {
    // Pays only for what lies above the score already known. With 50 known and battles of 20, 40
    // and 10, the totals are 20, 60 and 70: the first pays nothing, the others are checked from 50
    // to 60 and from 60 to 70.
    const int32_t before = std::max(total, known);
    total += battle->score;
    if (total > before) _leagueUps.AddRange(UserPvpModel::GrantLeagueUp(before, total));
  }
  const auto kept = score.dto();
  kept->rwd = own->dto->rwd;
  model->SetMyScore(year, week, kept);
  Update(model);
}

Task<bool> UserPvpUseCase::SetReadyBattle(Ref<UserPvpModel> model, Ref<DataPvpBattleEntity> target,
                                          int32_t difficulty) {
  auto cloud = New<DB_PvpScoreUseCase>();
  std::string uid = Ranker::Uid();
  DateTime start = App::Ntp()->UtcNow();
  auto [year, week] = ProjectUtil::GetLeagueTime(start);

  auto score = co_await GetScoreAsync(year, week);
  // The same count goes into the booking and into `BattleStart` below, since a result finds its
  // battle by opponent and refresh count.
  int32_t weekCount = model->GetWeekCount(year, week);
  if (!score->AddResult(target->Data()->uid, difficulty, weekCount)) {
    Keep(model, year, week, *score);
    co_return false;
  }
  score->UpdateMyInfo();
  const std::string unanswered = OpenClaim::Find(OpenClaim::LeagueBooking);
  // Noted before the write, so that a kill or a lost answer leaves a trace by which
  // `GetScoreAsync` can cancel the booking. Older numbers stay in front: 1700 followed by 1800 is
  // noted as both.
  std::ignore =
      OpenClaim::NoteNow(OpenClaim::LeagueBooking, Format("{0} {1}", unanswered, score->Results().Last()->ts));
  if (!co_await cloud->SetPvpScoreAsync(uid, year, week, score->dto())) co_return false;
  // The score just written had the older bookings cancelled too, so the whole note is settled.
  OpenClaim::Drop(OpenClaim::LeagueBooking);

  target->BattleStart(difficulty, weekCount, start.UnixMs());
  Keep(model, year, week, *score);
  co_return true;
}

void UserPvpUseCase::NoteResult(const DataPvpBattleEntity& target, int32_t result, int32_t score) {
  std::ignore = OpenClaim::NoteNow(
      OpenClaim::LeagueResult,
      Format("{0} {1} {2} {3} {4}", target.Ts(), target.WeekCount(), result, score, target.Data()->uid));
}

Task<std::pair<bool, int32_t>> UserPvpUseCase::SetPvpScoreAsync(Ref<DataPvpBattleEntity> target, int32_t result,
                                                                int32_t score) {
  NoteResult(*target, result, score);
  // The player has seen how it went, whatever becomes of the line. The points come with the cloud's word.
  auto [year, week] = ProjectUtil::GetLeagueTime(DateTime::FromUnixMs(target->Ts()));
  auto model = GetModel();
  model->NoteOutcome(year, week, target->Data()->uid, target->WeekCount(), result);
  Update(model);
  // Nothing is awaited before this point, so the outcome is noted and in the repository before the
  // cloud is asked.
  return TellResultAsync();
}

Task<std::pair<bool, int32_t>> UserPvpUseCase::TellResultAsync() {
  std::istringstream note(OpenClaim::Find(OpenClaim::LeagueResult));
  int64_t start = 0;
  int32_t weekCount = 0, result = 0, score = 0;
  std::string target;
  // The opponent comes last in the note because it is read to the end of the line, blanks
  // included. Without a complete note there is nothing to tell, and the cloud isn't asked.
  if (!(note >> start >> weekCount >> result >> score >> std::ws) || !std::getline(note, target))
    co_return std::pair(false, 0);

  auto cloud = New<DB_PvpScoreUseCase>();
  std::string uid = Ranker::Uid();
  auto [year, week] = ProjectUtil::GetLeagueTime(DateTime::FromUnixMs(start));
  auto total = co_await GetScoreAsync(year, week);
  if (!total->SetResult(target, result, score, weekCount)) {
    // The score has no such battle, so telling it again would change nothing and the note can go.
    OpenClaim::Drop(OpenClaim::LeagueResult);
    co_return std::pair(false, 0);
  }
  total->UpdateMyInfo();
  // Points that the cloud lacks would be won, and their league paid for, a second time.
  if (!co_await cloud->SetPvpScoreAsync(uid, year, week, total->dto())) co_return std::pair(false, 0);
  OpenClaim::Drop(OpenClaim::LeagueResult);
  Keep(GetModel(), year, week, *total);
  co_return std::pair(true, total->score());
}

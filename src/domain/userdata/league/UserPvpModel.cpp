/*
 * Looks up and changes the player's league weeks, each found by its pair of year and week. The
 * score objects are shared with the entity that the model was made from, while the refresh counts
 * are copies. So a change to a kept score is in that entity at once, though nothing here marks the
 * save as changed, and a new refresh count stays in the model until `ToEntity` carries it out.
 * Reading a week without a record gives blank values and adds nothing.
 */
#include "domain/userdata/league/UserPvpModel.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/ranking/Ranker.h"

namespace {
std::pair<int32_t, int32_t> PresentLeagueWeek() { return ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow()); }

std::pair<int32_t, int32_t> PreviousLeagueWeek() {
  return ProjectUtil::GetLeagueTime(ProjectUtil::GetPreviousWeek(App::Ntp()->UtcNow()));
}
}  // namespace

UserPvpModel::UserPvpModel(const Ref<UserPvpEntity>& entity) : _myScores(entity->MyScores) {
  for (auto& score : _myScores) score->Init();
  if (!entity->WeekCounts) return;
  for (auto& count : entity->WeekCounts) {
    if (count) _weekCounts.Add(New<UserPvpWeekCount>(*count));
  }
}

Ref<MyScore> UserPvpModel::FindScore(int32_t year, int32_t week) const {
  return _myScores.Find([=](auto& score) { return score->year == year && score->week == week; });
}

Ref<UserPvpWeekCount> UserPvpModel::FindWeekCount(int32_t year, int32_t week) const {
  return _weekCounts.Find([=](auto& count) { return count->year == year && count->week == week; });
}

void UserPvpModel::AddWeekCount(int32_t year, int32_t week, int64_t battleRate) {
  auto count = FindWeekCount(year, week);
  // A week's first request starts from 0 and leaves 1; the second finds that record, raises it to
  // 2 and overwrites the rate.
  if (!count) {
    count = New<UserPvpWeekCount>();
    count->year = year;
    count->week = week;
    _weekCounts.Add(count);
  }
  count->RefreshBattleRate = battleRate;
  ++count->weekCount;
}

int32_t UserPvpModel::GetWeekCount() const {
  auto [year, week] = PresentLeagueWeek();
  return GetWeekCount(year, week);
}

int32_t UserPvpModel::GetWeekCount(int32_t year, int32_t week) const {
  auto count = FindWeekCount(year, week);
  return count ? count->weekCount : 0;
}

int64_t UserPvpModel::GetRefreshBattleRate(int64_t defaultBattleRate) const {
  auto [year, week] = PresentLeagueWeek();
  int64_t rate = GetRefreshBattleRate(year, week);
  // A week without a record gives 0, so anything below 1 counts as no rate yet.
  return rate < 1 ? defaultBattleRate : rate;
}

int64_t UserPvpModel::GetRefreshBattleRate(int32_t year, int32_t week) const {
  auto count = FindWeekCount(year, week);
  return count ? count->RefreshBattleRate : 0;
}

Ref<MyScore> UserPvpModel::GetMyScore() const {
  auto [year, week] = PresentLeagueWeek();
  return GetMyScore(year, week);
}

Ref<MyScore> UserPvpModel::GetPreviousMyScore() const {
  auto [year, week] = PreviousLeagueWeek();
  return GetMyScore(year, week);
}

Ref<MyScore> UserPvpModel::GetMyScore(int32_t year, int32_t week) const {
  auto score = FindScore(year, week);
  if (!score) return New<MyScore>(year, week, BlankScore());
  score->dto->name = Ranker::Nick();
  score->dto->tid = Ranker::StoredHeroId(true);
  return score;
}

Ref<DataPVPScore::DTO> UserPvpModel::BlankScore() {
  return New<DataPVPScore::DTO>(Ranker::Nick(), Ranker::StoredHeroId(true));
}

void UserPvpModel::SetMyScore(int32_t year, int32_t week, const Ref<DataPVPScore::DTO>& dto) {
  if (auto score = FindScore(year, week)) return score->UpdateDto(dto);
  _myScores.Add(New<MyScore>(year, week, dto));
}

void UserPvpModel::NoteOutcome(int32_t year, int32_t week, const std::string& target, int32_t weekCount,
                               int32_t result) {
  auto score = FindScore(year, week);
  if (!score || !score->dto->result) return;
  for (auto& battle : score->dto->result) {
    // The same opponent can be met again after a refresh, so the target alone isn't enough: the
    // refresh count tells the battles apart.
    if (battle && battle->target == target && battle->refreshCount == weekCount) battle->result = result;
  }
  score->Init();
}

void UserPvpModel::SetRearwarded(int32_t year, int32_t week) {
  auto score = FindScore(year, week);
  if (!score) return;
  score->dto->rwd = 1;
  score->Init();
}

bool UserPvpModel::IsRewardWaiting() const {
  const auto week = GetPreviousMyScore()->cache();
  // A mark of 1 means that the reward was had. 0 needs points as well, but `Owed` counts without
  // them, since `UserPvpUseCase::OweRewards` may have added the week with nothing but that mark.
  return week->rewarded() == DataPVPScoreDTO::Owed || (week->rewarded() == 0 && week->score() > 0);
}

Task<> UserPvpModel::CheckRewardPreviousWeek() {
  auto [year, week] = PreviousLeagueWeek();
  return CheckRewardPreviousWeek(year, week);
}

Ref<UserPvpEntity> UserPvpModel::ToEntity() const {
  auto entity = New<UserPvpEntity>();
  entity->MyScores = _myScores;
  // Copied, so that requests counted later in this model don't reach the stored record before the
  // next `Update`.
  for (auto& count : _weekCounts) entity->WeekCounts.Add(New<UserPvpWeekCount>(*count));
  return entity;
}

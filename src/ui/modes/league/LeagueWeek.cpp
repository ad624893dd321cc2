/*
 * Runs the player's side of one league week between the saved model and the cloud. The constructor
 * fixes the week's bounds and numbers, so an object goes on addressing the week it was made in.
 * CatchUpAsync has to succeed before BeginBattleAsync books anything. Opponents come in numbered
 * draws: the model's week count names the present one, RefreshAsync tries the next, and
 * ResultAgainst finds battles by the same number.
 */
#include "ui/modes/league/LeagueWeek.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/ranking/DB_PvpUserUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/TimeSpan.h"
#include "framework/time/TimeUtility.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/mode/PvpLeagueMaster.h"
#include "platform/PlatformError.h"
#include "platform/database/Database.h"
#include "ui/modes/league/LeagueProgressView.h"

namespace {
bool IsLeagueSuperUser() { return App::Firebase()->Remote()->IsSuperUser(); }

/// As many as the lists of the week so far have held: one list a day, and more at weekends.
int32_t BattlesAllowed() {
  constexpr int32_t friday = 5;
  const int32_t day = TimeUtility::ConvertDayOfWeekToCustomNumber(App::Ntp()->UtcNow().DayOfWeek());
  const int32_t more = std::max(0, GlobalConfigMaster::GetInt(E_GlobalConfig::LEAGUE_WEEKEND_COUNT) - 1);
  // With a LEAGUE_WEEKEND_COUNT of 2, day 5 allows 5 lists and day 7 allows 7 + 2 * 1 = 9, each
  // worth OpponentsOfADraw battles. The max around the setting keeps a 0 there from taking lists
  // away.
  return (day + std::max(0, day - friday) * more) * DB_PvpUserUseCase::OpponentsOfADraw();
}

// Not awaited, so callers go on before the save has ended.
void SaveLeague() { IBattleProgress::Current().SaveInPassing().Forget(); }
}  // namespace

LeagueWeek::LeagueWeek(const Ref<DataCharacterHero>& hero)
    : _league(New<UserPvpUseCase>()), _model(_league->GetModel()) {
  const DateTime now = App::Ntp()->UtcNow();
  _start = ProjectUtil::GetStartOfWeek(now, DayOfWeek::Monday) + TimeSpan::FromMinutes(30);
  _end = ProjectUtil::GetNextWeek(now, DayOfWeek::Monday);
  std::tie(_year, _week) = ProjectUtil::GetLeagueTime(_start);
  // IsRunning reads _start and _end, so both must be set by now. During the break, an hour before
  // the 00:30 start is Sunday 23:30, which gives the numbers of the week that has just ended.
  std::tie(_rankYear, _rankWeek) = ProjectUtil::GetLeagueTime(IsRunning() ? _start : _start - TimeSpan::FromHours(1));
  _power = App::Formula()->GetBattleRate(hero);
  // The strongest of the hero and the ascended characters counts, so matching doesn't drop when a
  // weaker one is in play.
  for (auto& shadow : New<UserAscendCharacterUseCase>()->GetAll()) {
    _power = std::max(_power, App::Formula()->GetBattleRate(shadow->Data()));
  }
}

bool LeagueWeek::IsRunning() const {
  const DateTime now = App::Ntp()->UtcNow();
  return ProjectUtil::IsStartTime(_start, now) && !ProjectUtil::IsCloseTime(_end, now);
}

int64_t LeagueWeek::MatchingPower() const {
  auto league = LeagueProgressView::GetLeagueByScore(_model->GetMyScore(_year, _week)->score());
  // Above the last league there is no row, so the last one's rate goes on applying. MatchRate is
  // in thousandths: 900 with a power of 50000 gives 45000.
  if (!league) league = PvpLeagueMaster::GetList().Last();
  return std::llrint(float(league->MatchRate) * 0.001f * float(_power));
}

Ref<PvpRankScoreList> LeagueWeek::Ranking() const {
  auto kept = PvpSaveData::Load();
  // A kept list of another week counts as none, which also makes UpdateRankingAsync fetch a new
  // one.
  return kept->IsRankingValid(_rankYear, _rankWeek) ? kept->CurrentWeekRankList : nullptr;
}

Task<List<Ref<DataRewardItem>>> LeagueWeek::CatchUpAsync() {
  if (_isCaughtUp) co_return List<Ref<DataRewardItem>>();
  bool isRefused = false;  // which another try won't change
  try {
    if (ProjectUtil::IsNetworkable()) {
      _isCaughtUp = co_await _league->CatchUpAsync(_rankYear, _rankWeek);
      // A no from a database that is answering is a refusal. Being offline, a silent database or
      // an error leaves this false, and then the listener is set up.
      isRefused = !_isCaughtUp && App::Firebase()->Database()->Database()->IsAnswering();
    }
  } catch (const PlatformError&) {  // what is to be told stays noted
  }
  if (!_isCaughtUp && !isRefused) ListenForAnswer();
  _model = _league->GetModel();
  SaveLeague();
  // Handed over even where the cloud couldn't be reached, as leagues may have been paid before.
  co_return _league->TakeLeagueUps();
}

void LeagueWeek::ListenForAnswer() {
  const auto scores = App::Firebase()->Database()->GetCollection(DB_PvpScoreUseCase::Collection);
  const auto own = scores.Child(DB_PvpScoreUseCase::WeekPath(_year, _week)).Child(Ranker::Uid());
  // The value itself is ignored: that one arrives at all shows that the line is back, which
  // IsAnsweredAgain then reports.
  _answer = own.OnValue([this](auto&) { _isAnswered = true; });
}

bool LeagueWeek::IsRankingDue() {
  const bool isReachable = ProjectUtil::IsNetworkable() && App::Firebase()->Database()->Database()->IsAnswering();
  return isReachable && New<UserTimeStampUseCase>()->IsDue(E_TIMESTAMP::PVP_RANKING);
}

Task<> LeagueWeek::UpdateRankingAsync() {
  if (!ProjectUtil::IsNetworkable()) co_return;
  // A kept list of the right week will do until the next one is due. Without one the cloud is
  // asked whatever the stamp says.
  if (Ranking() && !IsRankingDue() && !IsLeagueSuperUser()) co_return;

  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::PVP_RANKING);  // or one that refuses would be asked without a pause
  try {
    auto ranking = co_await New<DB_PvpScoreUseCase>()->GetPvpScoreTopRakingAsync(_rankYear, _rankWeek);
    auto kept = PvpSaveData::Load();
    kept->CurrentWeekRankList = ranking;
    kept->Save();
  } catch (const PlatformError&) {  // the kept one goes on showing
  }
}

Task<> LeagueWeek::GiveLastWeeksRewardAsync() {
  co_await _model->CheckRewardPreviousWeek();
  _model = _league->GetModel();
  SaveLeague();
}

Task<Ref<DataPvpBattle>> LeagueWeek::ReadDrawAsync(int32_t count) {
  auto draw = co_await New<DB_PvpUserUseCase>()->GetPvpBattle(_year, _week, count,
                                                              _model->GetRefreshBattleRate(MatchingPower()));
  // Teams without a main character are dropped, as the battle's view needs one to show. A draw
  // left empty turns into null, so callers have one case to test.
  if (draw) draw->Users.RemoveIf([](auto& team) { return !team->Data()->GetCharacterMain(); });
  co_return draw && !draw->Users.empty() ? draw : nullptr;
}

Task<Ref<DataPvpBattle>> LeagueWeek::GetOpponentsAsync() {
  const int32_t count = _model->GetWeekCount(_year, _week);
  // A count of 0 means that the week has had no refresh yet. Otherwise the present draw is read
  // again by its number, and nothing is counted.
  return count == 0 ? RefreshAsync() : ReadDrawAsync(count);
}

Ref<UserTimeStampModel> LeagueWeek::RefreshStamp() {
  return New<UserTimeStampUseCase>()->GetModel(E_TIMESTAMP::PVP_REFRESH);
}
bool LeagueWeek::IsRefreshDue() { return IsLeagueSuperUser() || RefreshStamp()->IsTimeAvailable(); }

Task<bool> LeagueWeek::IsRefreshUselessAsync() {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::LeagueRefreshCheck) != 1) co_return false;
  auto score = co_await New<DB_PvpScoreUseCase>()->GetPvpScoreAsync(Ranker::Uid(), _year, _week);
  co_return score->Results().Count() >= BattlesAllowed();
}

bool LeagueWeek::BringsSomebody(const DataPvpBattle& draw, const PvpSaveData& present) const {
  // Without a valid list for this week and count there is nothing to compare with, so any draw
  // will do.
  if (!present.IsBattleValid(_year, _week, _model->GetWeekCount(_year, _week))) return true;
  return std::ranges::any_of(draw.Users, [&](auto& team) {
    auto& offered = present.PvpBattle->Users;
    // One opponent is enough who is either new or already fought since the last refresh. If A, B
    // and C are on offer and none was fought, a draw of C, A and B brings nobody; once A has been
    // fought, the same draw does.
    return ResultAgainst(*team) || !offered.Find([&](auto& known) { return known->Data->uid == team->Data()->uid; });
  });
}

Task<Ref<DataPvpBattle>> LeagueWeek::RefreshAsync() {
  const int32_t count = _model->GetWeekCount(_year, _week);
  // Loaded before the next draw is read, so that it still holds the list on offer and can be put
  // back below.
  const auto present = PvpSaveData::Load();
  auto draw = co_await ReadDrawAsync(count + 1);
  if (!draw) co_return nullptr;
  if (!BringsSomebody(*draw, *present)) {
    present->Save();  // or the next refresh would bring this draw again
    co_return nullptr;
  }
  // The count moves on only once the draw is accepted, so a failed refresh costs neither a number
  // nor the waiting time. From here on, results noted under the old count no longer match in
  // ResultAgainst.
  _model->AddWeekCount(_year, _week, MatchingPower());
  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::PVP_REFRESH);
  _league->Update(_model);
  PlaySession::NoteAction("Pvp Refresh");
  SaveLeague();
  co_return draw;
}

Ref<PvpResult> LeagueWeek::ResultAgainst(const DataPvpBattleEntity& opponent) const {
  auto score = _model->GetMyScore(_year, _week)->cache();
  if (!score) return nullptr;
  return score->Results().Find([&, count = _model->GetWeekCount(_year, _week)](auto& result) {
    // The same opponent can turn up in several draws, so the uid alone would also find battles
    // from earlier ones.
    return result->weekCount == count && result->target == opponent.Data()->uid;
  });
}

bool LeagueWeek::HasBattleLeft() const {
  auto score = _model->GetMyScore(_year, _week)->cache();
  if (!score) return true;
  if (score->battle_count() >= GlobalConfigMaster::GetInt(E_GlobalConfig::PVP_MAX_BATTLE)) return false;
  // PVP_MAX_BATTLE above holds for everybody. The limit by days applies only while the remote
  // setting asks for it, and not to super users.
  return !App::Firebase()->Remote()->IsCheckLeagueCount() || IsLeagueSuperUser() ||
         score->battle_count() < BattlesAllowed();
}

Task<bool> LeagueWeek::BeginBattleAsync(Ref<DataPvpBattleEntity> opponent, int32_t difficulty) {
  if (!_isCaughtUp) co_return false;  // this battle's result would take the place of one that waits
  const bool begins = co_await _league->SetReadyBattle(_model, opponent, difficulty);
  SaveLeague();
  if (!begins) co_return false;
  // The team is published only after the booking was accepted; a refused one leaves at the line
  // above, with the model saved all the same.
  co_await _league->SetPvpUserData();
  co_return true;
}

#pragma once
#include "domain/userdata/league/UserPvpEntity.h"
#include "engine/core/Task.h"

class DataRewardItem;
struct PvpLeagueMaster;

/// The player's league weeks. Its scores are the stored ones, so that all models see a change at once; refreshes are
/// stored by `UserPvpUseCase::Update`. Without year and week an operation means the present week.
class UserPvpModel : public Object {
public:
  explicit UserPvpModel(const Ref<UserPvpEntity>& entity);

  /// Counts one request for new opponents.
  void AddWeekCount(int32_t year, int32_t week, int64_t battleRate);
  int32_t GetWeekCount() const;
  int32_t GetWeekCount(int32_t year, int32_t week) const;
  /// The default where the week has had no refresh.
  int64_t GetRefreshBattleRate(int64_t defaultBattleRate) const;
  int64_t GetRefreshBattleRate(int32_t year, int32_t week) const;

  /// With the player's present name and hero. For a week without a score it is a blank one, which isn't kept.
  Ref<MyScore> GetMyScore() const;
  Ref<MyScore> GetMyScore(int32_t year, int32_t week) const;
  Ref<MyScore> GetPreviousMyScore() const;
  void SetMyScore(int32_t year, int32_t week, const Ref<DataPVPScore::DTO>& dto);
  /// Of a battle that was begun, without its points.
  void NoteOutcome(int32_t year, int32_t week, const std::string& target, int32_t weekCount, int32_t result);
  void SetRearwarded(int32_t year, int32_t week);

  /// Gives and shows the reward for the player's rank, where it is still due; without arguments that of last week.
  Task<> CheckRewardPreviousWeek();
  Task<> CheckRewardPreviousWeek(int32_t year, int32_t week);

  /// Whether last week's is still to be had, as far as the save knows.
  bool IsRewardWaiting() const;

  /// Null above the last league.
  static Ref<PvpLeagueMaster> LeagueOf(int32_t score);
  /// For a week's score that has risen: the reward for leaving a league, of one at most. Returns what was given, for
  /// the save that keeps the score.
  static List<Ref<DataRewardItem>> GrantLeagueUp(int32_t scoreBefore, int32_t score);

  Ref<UserPvpEntity> ToEntity() const;

private:
  static Ref<DataPVPScore::DTO> BlankScore();
  Ref<MyScore> FindScore(int32_t year, int32_t week) const;
  Ref<UserPvpWeekCount> FindWeekCount(int32_t year, int32_t week) const;

  List<Ref<MyScore>> _myScores;
  List<Ref<UserPvpWeekCount>> _weekCounts;
};

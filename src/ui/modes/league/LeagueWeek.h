#pragma once
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPVPScore.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/league/MyScore.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "engine/core/DateTime.h"
#include "platform/database/DatabaseListener.h"

/// The player's side of the league in the week in which it was made, from Monday 00:00 UTC. The first half hour of a
/// week is a break.
class LeagueWeek : public Object {
public:
  explicit LeagueWeek(const Ref<DataCharacterHero>& hero);

  int32_t Year() const { return _year; }
  int32_t Week() const { return _week; }
  DateTime StartTime() const { return _start; }
  DateTime EndTime() const { return _end; }
  bool IsRunning() const;

  /// Once for each of these objects, save and cloud learn from each other of battles that one of them has missed. Gives
  /// what the leagues have paid that those have led to.
  Task<List<Ref<DataRewardItem>>> CatchUpAsync();
  /// Whether the cloud has been silent then, and can hear of it now.
  bool IsAnsweredAgain() const { return _isAnswered; }
  // During the break these two are of the week that has just ended.
  Ref<MyScore> RankedScore() const { return _model->GetMyScore(_rankYear, _rankWeek); }
  /// As it was read last; null where it wasn't.
  Ref<PvpRankScoreList> Ranking() const;
  static bool IsRankingDue();
  Task<> UpdateRankingAsync();
  Task<> GiveLastWeeksRewardAsync();

  /// Those of the last refresh, which is made now if it is the week's first. Null where there are none.
  Task<Ref<DataPvpBattle>> GetOpponentsAsync();
  static Ref<UserTimeStampModel> RefreshStamp();
  static bool IsRefreshDue();
  /// Whether the battles of the days so far are used up, by the cloud's count.
  Task<bool> IsRefreshUselessAsync();
  /// Null, and nothing is counted, where the cloud offers nobody but those whom the player can fight already.
  Task<Ref<DataPvpBattle>> RefreshAsync();

  /// Since the last refresh; null where there was no battle.
  Ref<PvpResult> ResultAgainst(const DataPvpBattleEntity& opponent) const;
  bool HasBattleLeft() const;
  /// Books the battle as lost and publishes the player's team. False where the cloud knows the battle already, doesn't
  /// take it, or hasn't been caught up with.
  Task<bool> BeginBattleAsync(Ref<DataPvpBattleEntity> opponent, int32_t difficulty);

private:
  void ListenForAnswer();
  int64_t MatchingPower() const;
  Task<Ref<DataPvpBattle>> ReadDrawAsync(int32_t count);
  /// Whom the player can't fight without this draw.
  bool BringsSomebody(const DataPvpBattle& draw, const PvpSaveData& present) const;

  DateTime _start, _end;
  int32_t _year = 0, _week = 0, _rankYear = 0, _rankWeek = 0;
  Ref<UserPvpUseCase> _league;
  Ref<UserPvpModel> _model;
  int64_t _power = 0;  // of the strongest hero
  Ref<DatabaseListener> _answer;
  bool _isAnswered = false, _isCaughtUp = false;
};

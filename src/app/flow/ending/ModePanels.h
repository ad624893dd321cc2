#pragma once
#include "domain/rules/score/Formula.h"

class DataRewardItem;

struct LeagueOutcome {
  bool IsWin = false;
  int32_t Kills = 0, EnemyKills = 0;
  PvpScore Score{};
  int32_t WeekScore = 0;  ///< With this battle's.
};

struct DefenceOutcome {
  int64_t Score;
  List<Ref<DataRewardItem>> Rewards;
  bool OpensNextLevel;
};

struct NoDieBossOutcome {
  int64_t Score;
  int32_t Kills;
  float ScoreFactor;
  List<Ref<DataRewardItem>> Rewards;
  bool OpensNextLevel;
};

/// All that the flow shows of the special modes. They have no panels of their own yet: a result is shown by the plain
/// display of rewards, under its score.
struct ModePanels {
  static Task<> ShowResultAsync(LeagueOutcome outcome);
  static Task<> ShowResultAsync(DefenceOutcome outcome);
  static Task<> ShowResultAsync(NoDieBossOutcome outcome);
};

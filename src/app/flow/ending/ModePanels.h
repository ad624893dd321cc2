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

/// The result panels of the scored modes. Each ends when the player has dismissed it, and stays until the scene goes.
struct ModePanels {
  static Task<> ShowResultAsync(LeagueOutcome outcome);
  static Task<> ShowResultAsync(DefenceOutcome outcome);
  static Task<> ShowResultAsync(NoDieBossOutcome outcome);
};

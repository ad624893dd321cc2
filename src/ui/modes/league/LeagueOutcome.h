#pragma once
#include "domain/rules/score/Formula.h"

class DataRewardItem;

/// What a league battle ended with.
struct LeagueOutcome {
  bool IsWin = false;
  int32_t Kills = 0, EnemyKills = 0;
  PvpScore Score{};
  int32_t WeekScore = 0;                 ///< With this battle's.
  List<Ref<DataRewardItem>> LeagueUp{};  ///< What was given for reaching the next league.
};

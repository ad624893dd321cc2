#pragma once
#include "domain/data/league/MyScore.h"
#include "domain/userdata/save/StoredRecord.h"

/// How often the player asked for new opponents in one league week, and how strong they were the last time.
struct UserPvpWeekCount : Record {
  int32_t year = 0, week = 0, weekCount = 0;
  int64_t RefreshBattleRate = 0;
  FIELDS(year, week, weekCount, RefreshBattleRate)
};

/// The player's side of the league, as it is saved.
struct UserPvpEntity : StoredRecord {
  List<Ref<MyScore>> MyScores;
  List<Ref<UserPvpWeekCount>> WeekCounts;
  int64_t ts = 0;
  FIELDS(MyScores, WeekCounts, ts)
};

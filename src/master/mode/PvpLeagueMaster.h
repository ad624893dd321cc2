#pragma once
#include "framework/master/MasterBase.h"

/// The leagues, by rising score: a score belongs to the first row whose `NextLeague` is above it.
struct PvpLeagueMaster : MasterBase<int32_t, PvpLeagueMaster> {
  int32_t pid = 0, Grade = 0;
  std::string Icon;
  std::string LeagueIndex;  ///< Shown behind the grade.
  int32_t RewardId = 0;     ///< `RewardMaster::GroupKey`, for reaching it.
  int32_t NextLeague = 0;   ///< The score that leads on.
  int32_t MatchRate = 0;    ///< How strong the opponents offered are, in thousandths of the player's battle power.
  FIELDS(pid, Grade, Icon, LeagueIndex, RewardId, NextLeague, MatchRate)
};

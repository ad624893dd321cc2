#pragma once
#include "framework/master/MasterBase.h"

/// The leagues, by rising score: a score belongs to the first row whose `NextLeague` is above it.
struct PvpLeagueMaster : MasterBase<int32_t, PvpLeagueMaster> {
  int32_t pid = 0;
  int32_t Grade = 0;        ///< League grade, from 0 upwards; the next league is the row with `Grade` + 1
  std::string Icon;         ///< Icon name of the league
  std::string LeagueIndex;  ///< Label of the league's grade, shown as text
  int32_t RewardId = 0;     ///< Reward group granted on reaching the league
  /// Score at which the player moves up: the league of a score is the first row, in file order, whose `NextLeague` is
  /// above the score (none when the score reaches the last row's value)
  int32_t NextLeague = 0;
  /// In thousandths: the factor on the player's battle rate (the higher of the current hero's and the best ascended
  /// hero's) that sets the battle rate of the opponents offered in this league; a score beyond every row uses the
  /// last row
  int32_t MatchRate = 0;
  FIELDS(pid, Grade, Icon, LeagueIndex, RewardId, NextLeague, MatchRate)
};

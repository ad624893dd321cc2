#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "ui/modes/league/LeagueOutcome.h"

class DataRewardItem;
class PanelManager;

struct DefenceOutcome {
  int64_t Score;
  std::string Reason;  ///< Why it was no more; empty where the next level's goal was reached.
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

/// The result panels of the scored modes, on the battle's own screen: one that is known only after that has gone shows
/// nowhere. Each ends when the player has dismissed it, and stays until the scene goes.
struct ModePanels {
  static Task<> ShowResultAsync(Handle<PanelManager> panels, LeagueOutcome outcome);
  static Task<> ShowResultAsync(Handle<PanelManager> panels, DefenceOutcome outcome);
  static Task<> ShowResultAsync(Handle<PanelManager> panels, NoDieBossOutcome outcome);
};

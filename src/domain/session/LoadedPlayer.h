#pragma once
#include "engine/core/Task.h"

/// What is done for a player whose save has been loaded, before the first battle.
struct LoadedPlayer {
  /// New tables may lack the hero in play or the stage that was reached. No battle could start then, now or later:
  /// others take their place.
  static void FitToTables();
  /// Ends what a kill has broken off while the server was asked.
  static Task<> FinishOpenClaimsAsync();
};

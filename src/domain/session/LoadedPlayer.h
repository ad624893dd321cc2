#pragma once
#include "engine/core/Task.h"

/// What is done for a player whose save has been loaded, most of it before the first battle.
struct LoadedPlayer {
  /// New tables may lack the hero in play or the stage that was reached. No battle could start then, now or later:
  /// others take their place.
  static void FitToTables();
  /// Ends what a kill has broken off while the server was asked.
  static Task<> FinishOpenClaimsAsync();
  /// As a login does, where the clock is set back during play: the idle stage would else not be saved until it is as
  /// late again, and nothing would refill.
  static void ForgetFuture();
};

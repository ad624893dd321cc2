#pragma once
#include "engine/core/Task.h"

/// The boards from which the rankings are made. A new best score is noted with the save that has it, as an `OpenClaim`,
/// until its board has taken it: the server may be away just then, or the game be killed.
struct ScoreBoards {
  /// Tells the boards what is noted for them, and once a login what else they lack. What one doesn't take is told at a
  /// later call.
  static Task<> UpdateAsync();
};

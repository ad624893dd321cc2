#pragma once
#include "engine/core/Task.h"

/// Tells the player of requests and downloads that have failed.
struct NetworkErrorHandler {
  /// Gives every error code its dialog, and what follows it: another try, the title, or nothing.
  static void InitializeErrorHandler();
  /// The dialog of a failed download; also for failures on the way into the game that have none of their own.
  static Task<> ShowDownloadErrorAsync();
};

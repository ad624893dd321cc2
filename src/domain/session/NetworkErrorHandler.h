#pragma once
#include "engine/core/Task.h"

/// Tells the player of requests and downloads that have failed.
struct NetworkErrorHandler {
  /// Gives every error code its dialog, and what follows it: another try, the title, or nothing.
  static void InitializeErrorHandler();
  /// The dialog of a failed download; also for failures on the way into the game that have none of their own.
  static Task<> ShowDownloadErrorAsync();

  /// The device has a network that leads nowhere, like one that wants a login first, or the server is down.
  static bool IsLineDead();
  /// Waits for a save that shows that it is under way, and tells whether the cloud has it. On a dead line it goes its
  /// way unseen, and nobody waits: the device has it all, and the next one tries again.
  static Task<bool> AwaitSave(std::function<Task<bool>(bool isShown)> save);

  /// What a save replaces in the cloud.
  enum class SaveKind { Record, Parts };
  /// Passes on whether a save has reached the cloud. Where it hasn't, the battle ends, the player reads why, and the
  /// title follows: once, however many saves fail together. `SaveFailToTitle` can have one kind or both go unnoticed.
  /// Where no server answers, the player goes on.
  static Task<bool> CheckSaveAsync(SaveKind kind, bool isWritten);
};

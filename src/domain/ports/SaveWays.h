#pragma once
#include "engine/core/Task.h"

/// The ways to save while a battle runs. The device gets each save; the cloud gets those that are sent there, and
/// others when its last one is some minutes old. False where it didn't take one.
class SaveWays {
public:
  /// At once: after what was paid for, or can't be had twice.
  Task<bool> SaveToCloud() { return SaveRepository(true, true, false); }
  /// The same unnoticed: the player goes on meanwhile.
  Task<bool> SendToCloud() { return SaveRepository(false, true, false); }
  /// Unnoticed, and without waiting for a network.
  Task<bool> SaveInPassing() { return SaveRepository(false, false, false); }
  /// For the player to see where the cloud is asked: before another battle.
  Task<bool> SaveWhenDue() { return SaveRepository(true, false, false); }
  /// For the player to see in any case.
  Task<bool> SaveVisibly() { return SaveRepository(true, false, true); }

protected:
  ~SaveWays() = default;
  virtual Task<bool> SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) = 0;
};

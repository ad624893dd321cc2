#pragma once
#include <string>
#include <unordered_set>

#include "engine/core/Task.h"
#include "framework/util/DisposeObject.h"

/// Keeps operations with the same name from running at once:
///
///   if (co_await sync->WaitUnlock("save")) co_return;  // somebody else has just done it
///   auto lock = sync->Lock("save");
class SyncObject : public Object {
public:
  /// Whether there was anything to wait for.
  Task<bool> WaitUnlock(std::string name);
  /// Until the answer goes or is disposed. Locks don't nest: the first that goes frees the name.
  DisposeObject Lock(const std::string& name);

private:
  std::unordered_set<std::string> _blocking;
};

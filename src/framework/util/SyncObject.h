#pragma once
#include <memory>
#include <string>
#include <unordered_set>

#include "engine/core/Task.h"

/// Keeps operations with the same name from running at once:
///
///   if (co_await sync->WaitUnlock("save")) co_return;  // somebody else has just done it
///   auto lock = sync->Take("save");
class SyncObject : public Object {
public:
  /// Frees its name when it goes.
  class Lock {
  public:
    Lock(Ref<SyncObject> owner, std::string name) : _owner(std::move(owner)), _name(std::move(name)) {}
    Lock(Lock&&) = default;
    ~Lock() {
      if (_owner) _owner->_blocking.erase(_name);
    }

  private:
    Ref<SyncObject> _owner;
    std::string _name;
  };

  /// Whether there was anything to wait for.
  Task<bool> WaitUnlock(std::string name);
  /// Locks don't nest: the first that goes frees the name.
  [[nodiscard]] Lock Take(const std::string& name);

private:
  std::unordered_set<std::string> _blocking;
};

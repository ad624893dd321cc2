/*
 * Keeps the locked names in a set; the end of a lock erases its name, for which the waiters look.
 */
#include "framework/util/SyncObject.h"

#include "engine/core/Waits.h"

Task<bool> SyncObject::WaitUnlock(std::string name) {
  if (!_blocking.contains(name)) co_return false;
  co_await Until([this, name] { return !_blocking.contains(name); });
  co_return true;
}

DisposeObject SyncObject::Lock(const std::string& name) {
  _blocking.insert(name);
  // The action holds a reference to this object, so the set is still there when the lock goes.
  return {nullptr, [self = Ref(this), name] { self->_blocking.erase(name); }};
}

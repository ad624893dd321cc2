#include "engine/core/Object.h"

#include <cstdlib>

#include "engine/core/Log.h"

namespace {
/// The count of an object that is being freed: a `Ref` made in its destructor never brings it to 0 again.
constexpr int32_t whileFreed = 1 << 30;
}  // namespace

void Object::Free() const {
  _references = whileFreed;
  delete this;
}

Object::~Object() {
  if (_references > whileFreed) {
    LogError("a destructor has kept a Ref to its own object, or started one of its operations");
    std::abort();
  }
  if (!_life) return;
  _life->_alive = false;
  _life->Release();
}

void Object::MarkDestroyed() { Life::Of(this)->_alive = false; }

int32_t Object::InstanceId() const { return Life::Of(this)->Id(); }

Life* Life::Of(const Object* object) {
  static int32_t lastId = 0;
  if (!object->_life) object->_life = new Life(++lastId);
  return object->_life;
}

void ThrowObjectNotFirst() {
  throw std::logic_error("a shared class names Object, or what derives from it, as its first base");
}
void ThrowNull() { throw NullReference("access through a null reference"); }
void ThrowDestroyed() { throw Destroyed("access to a destroyed object"); }

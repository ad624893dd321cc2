#include "engine/core/Object.h"

Object::~Object() {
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

void ThrowNull() { throw NullReference("access through a null reference"); }
void ThrowDestroyed() { throw Destroyed("access to a destroyed object"); }

/*
 * Notes the instance id of each rented copy, which is how `IsMyPool` knows it again at its return.
 */
#include "base/scene/PoolTransform.h"

#include "engine/core/Waits.h"

Handle<Node> PoolTransform::Rent() {
  Handle<Node> instance = NodePool::Rent();
  _instanceHashList.insert(instance->InstanceId());
  return instance;
}

void PoolTransform::StartShrinkTimer(float seconds) {
  Interval(seconds).Subscribe(this, [this](int64_t) { Shrink(); });
}

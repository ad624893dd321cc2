#pragma once
#include "engine/scene/NodePool.h"

/// A pool of one template that knows its own copies, and leaves them where they stand when they come back.
class PoolTransform : public NodePool {
public:
  explicit PoolTransform(Handle<Node> target) : NodePool(std::move(target), nullptr) {}

  /// Inactive.
  Handle<Node> Rent();
  /// Until so many wait.
  Task<> PreloadAsync(int32_t count, int32_t perFrame) { return NodePool::PreloadAsync(count - Waiting(), perFrame); }
  /// From now on, at this interval of game time, all but three tenths of the waiting copies go.
  void StartShrinkTimer(float seconds);
  bool IsMyPool(const Node& instance) const { return _instanceHashList.contains(instance.InstanceId()); }

private:
  std::unordered_set<int32_t> _instanceHashList;
};

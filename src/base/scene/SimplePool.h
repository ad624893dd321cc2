#pragma once
#include "base/scene/PlainBehaviour.h"
#include "base/scene/PoolTransform.h"
#include "engine/core/Map.h"

/// Pools for any number of templates, below one holder that stands in the present scene and goes with it.
class SimplePool : public Object {
public:
  explicit SimplePool(std::string name = "");
  explicit SimplePool(const char* name) : SimplePool(std::string(name)) {}
  /// Without `returnParent`, what comes back stays below the parent that its renter gave it.
  explicit SimplePool(bool returnParent) : SimplePool() { _returnToParent = returnParent; }
  explicit SimplePool(float shrinkCheckInterval) : SimplePool() { _shrinkCheckInterval = shrinkCheckInterval; }

  Task<> PreloadAsync(Handle<Node> original, int32_t count, int32_t createCountPerFrame);
  /// An inactive copy below the holder, as large and as turned as the template; empty where the template has gone.
  Handle<Node> Rent(const Handle<Node>& original);
  /// It stays where it stands.
  void Return(const Handle<Node>& original, const Handle<Node>& instance) { PoolOf(original).Return(instance); }
  /// What has gone, or didn't come from here, is left alone.
  void Return(const Handle<Node>& instance);
  /// After these seconds of game time.
  void ReturnDelay(const Handle<Node>& instance, float time);
  /// Destroys what waits, and forgets what is rented.
  void Clear();

private:
  PoolTransform& PoolOf(const Handle<Node>& original);

  Map<int32_t, Ref<PoolTransform>> _dictionaryTemplates;  // by the template's instance id
  std::optional<float> _shrinkCheckInterval;
  Handle<PlainBehaviour> _mono;
  bool _returnToParent = true;
};

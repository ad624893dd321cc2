#pragma once
#include "engine/scene/Component.h"

class CollisionEventHandler;
class DataTimeEffect;

/// Puts a timed effect on the characters who touch its node's collider.
class GoCollisionTimeEffect : public Component {
public:
  void Initialize(Ref<DataTimeEffect> dataTimeEffect, std::function<bool(std::string_view)> isTargetTag);
  /// Those who still touch it get the effect again.
  void ResetCollider();

private:
  Handle<CollisionEventHandler> _collisionEventHandler;
  Subscription _dispose;
};

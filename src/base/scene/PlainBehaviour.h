#pragma once
#include "engine/scene/Component.h"

/// The host of routines and the owner of subscriptions for classes that are no components.
class PlainBehaviour : public Component {
public:
  std::function<void()> DestroyedAction;

protected:
  void OnDestroy() override {
    if (auto action = std::exchange(DestroyedAction, nullptr)) action();
  }
};

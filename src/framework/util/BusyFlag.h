#pragma once
#include "engine/core/Subject.h"

/// Whether a count of running things is above 0. Subscribers hear it at once, then at every change of the count.
class BusyFlag {
public:
  explicit BusyFlag(const Reactive<int32_t>& count) : _count(count) {}

  bool Get() const { return _count.Get() > 0; }
  Link Subscribe(const Object* owner, std::function<void(bool isBusy)> handler) const {
    return _count.Subscribe(owner, [handler = std::move(handler)](int32_t count) { handler(count > 0); });
  }

private:
  const Reactive<int32_t>& _count;
};

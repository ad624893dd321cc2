#pragma once
#include <functional>
#include <utility>

/// Holds a state for a while: one action begins it, another ends it. Either may be empty.
///
///   auto paused = DisposeObject(pause, resume).Using();  // until the end of the scope
class [[nodiscard]] DisposeObject {
public:
  DisposeObject(std::function<void()> initAction, std::function<void()> disposeAction)
      : _initAction(std::move(initAction)), _disposeAction(std::move(disposeAction)) {}
  DisposeObject(DisposeObject&& other) noexcept
      : _initAction(std::exchange(other._initAction, nullptr)),
        _disposeAction(std::exchange(other._disposeAction, nullptr)),
        _isDisposed(other._isDisposed) {}
  /// Disposes it where nobody has.
  ~DisposeObject() {
    if (!_isDisposed) Dispose();
  }

  DisposeObject Using() && {
    if (_initAction) _initAction();
    return std::move(*this);
  }
  /// Runs the action at every call.
  void Dispose() {
    _isDisposed = true;
    if (_disposeAction) _disposeAction();
  }

private:
  std::function<void()> _initAction, _disposeAction;
  bool _isDisposed = false;
};

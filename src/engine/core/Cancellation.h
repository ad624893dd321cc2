#pragma once
#include "engine/core/Subject.h"

/// Lets somebody end operations that others run. They wait through the token:
///
///   co_await token.Or(Delay(2));  // ends as cancelled as soon as the source says so
///
/// A token without a source is never cancelled.
class CancellationToken {
public:
  bool IsCancelled() const { return _state && _state->isCancelled; }
  void ThrowIfCancelled() const {
    if (IsCancelled()) throw Cancelled();
  }

  /// The task's end, unless the cancellation comes first. The task itself goes on.
  template <class T>
  Task<T> Or(Task<T> task) const {
    return _state ? Race(*this, std::move(task)) : task;
  }

private:
  friend class CancellationSource;
  struct State : Object {
    bool isCancelled = false;
    Subject<> cancelled;
  };

  template <class T>
  static Task<T> Race(CancellationToken token, Task<T> task) {
    token.ThrowIfCancelled();
    Completion<> cancelled;
    Subscription listening = token._state->cancelled.Subscribe([cancelled] { cancelled.Cancel(); });
    co_await WhenAny(task, cancelled.Wait());
    co_return co_await task;
  }

  Ref<State> _state;
};

/// Copies are the same source. One that merely goes cancels nothing.
class CancellationSource {
public:
  CancellationSource() { _token._state = New<CancellationToken::State>(); }

  const CancellationToken& Token() const { return _token; }
  bool IsCancelled() const { return _token.IsCancelled(); }
  /// Those who wait end inside this call.
  void Cancel() const {
    auto state = _token._state;
    if (!std::exchange(state->isCancelled, true)) state->cancelled.Send();
  }
  /// Cancels what runs, and is a fresh source for what starts next.
  const CancellationToken& Renew() {
    std::exchange(*this, {}).Cancel();
    return _token;
  }

private:
  CancellationToken _token;
};

#pragma once
#include <coroutine>
#include <exception>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/core/CoroutineRules.h"
#include "engine/core/Errors.h"
#include "engine/core/Ref.h"

// Operations that last longer than a call. A function that returns a `Task` and uses `co_await` starts at the call and
// runs to its first wait; awaiting it is optional:
//
//   Task<bool> Treasure::LevelUpAsync(int32_t count) {
//     if (!co_await App::Pay().PayAsync(Price(count))) co_return false;
//     …
//   }
//
// - A member coroutine of an `Object` keeps its object alive until it ends.
// - Parameters are taken by value. A lambda with captures that is a coroutine goes to `Run`, `Kept` or `Subscribe`,
//   and the compiler refuses anything else: they keep it alive. Only `Subscribe` keeps its owner, too, so that the
//   lambda may hold `this`.
// - What is ready goes on in the same call. Several may await one task, also later.
// - An error reaches whoever awaits; where nobody does, it is reported once.

template <class T = void>
class Task;

namespace detail {

/// A coroutine that waits for a task. Stands in the coroutine's frame, so it goes when that is destroyed.
class Wait {
public:
  explicit Wait(class TaskState& state);
  ~Wait();
  Wait(const Wait&) = delete;

  void Suspend(std::coroutine_handle<> waiter);

  /// Ends every wait there is, the oldest first, by `Cancelled`; until it returns, no new one begins. For the end of
  /// the program: operations that wait for each other in a circle would otherwise never be freed.
  static void CancelAll();
  static bool IsCancellingAll();

private:
  friend class TaskState;
  void Resume();
  void Unlink();

  TaskState& _state;
  std::coroutine_handle<> _waiter;
  Wait* _nextOfTask = nullptr;
  Wait *_previous = nullptr, *_next = nullptr;  // among all waits
};

/// What a task and those who await it share.
class TaskState {
public:
  virtual ~TaskState();
  void Retain() { ++_references; }
  void Release() {
    if (--_references == 0) delete this;
  }

  bool IsDone() const { return _done; }
  bool IsShared() const { return _references > 1; }
  const std::exception_ptr& Error() const { return _error; }
  void Rethrow() {
    if (!_error) return;
    _errorSeen = true;
    std::rethrow_exception(_error);
  }
  void Fail(std::exception_ptr error);
  void Finish();
  /// Ends a task that nobody can complete any more. Those who wait go on from the frame loop, not from this call.
  void Abandon();

private:
  friend class Wait;
  void ResumeAll();
  int32_t _references = 1;
  bool _done = false, _errorSeen = false;
  std::exception_ptr _error;
  Wait *_firstWait = nullptr, *_lastWait = nullptr;
};

template <class T>
struct ValueState : TaskState {
  std::optional<T> value;
};
template <>
struct ValueState<void> : TaskState {};

template <class T>
class StateRef {
public:
  StateRef() : _state(new ValueState<T>()) {}
  StateRef(const StateRef& other) : _state(other._state) { _state->Retain(); }
  StateRef& operator=(const StateRef& other) {
    other._state->Retain();
    _state->Release();
    _state = other._state;
    return *this;
  }
  ~StateRef() { _state->Release(); }
  ValueState<T>* operator->() const { return _state; }
  ValueState<T>& operator*() const { return *_state; }

private:
  ValueState<T>* _state;
};

template <class T>
class TaskAwaiter {
public:
  explicit TaskAwaiter(StateRef<T> state) : _state(std::move(state)), _wait(*_state) {}

  bool await_ready() const { return _state->IsDone() || Wait::IsCancellingAll(); }
  void await_suspend(std::coroutine_handle<> waiter) { _wait.Suspend(waiter); }
  T await_resume() {
    if (!_state->IsDone()) throw Cancelled();
    _state->Rethrow();
    if constexpr (std::is_copy_constructible_v<T>) {
      return *_state->value;
    } else if constexpr (!std::is_void_v<T>) {
      return std::move(*_state->value);
    }
  }

private:
  StateRef<T> _state;
  Wait _wait;
};

template <class T>
class PromiseBase {
public:
  PromiseBase() = default;
  /// For member coroutines: the first argument is the object itself.
  template <class Self, class... Arguments>
    requires std::is_base_of_v<Object, std::remove_cvref_t<Self>>
  explicit PromiseBase(Self& self, Arguments&&...) : _self(const_cast<std::remove_cv_t<Self>*>(&self)) {}

  Task<T> get_return_object() { return Task<T>(_state); }
  std::suspend_never initial_suspend() noexcept { return {}; }
  void unhandled_exception() { _error = std::current_exception(); }

  struct Final {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> coroutine) noexcept {
      // The frame goes first: whoever goes on now may count on it that parameters and locals are released.
      StateRef<T> state = coroutine.promise()._state;
      std::exception_ptr error = std::move(coroutine.promise()._error);
      coroutine.destroy();
      error ? state->Fail(std::move(error)) : state->Finish();
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }

protected:
  StateRef<T> _state;

private:
  std::exception_ptr _error;
  Ref<Object> _self;
};

template <class T>
struct Promise : PromiseBase<T> {
  using PromiseBase<T>::PromiseBase;
  template <class U>
  void return_value(U&& value) {
    this->_state->value.emplace(std::forward<U>(value));
  }
};
template <>
struct Promise<void> : PromiseBase<void> {
  using PromiseBase<void>::PromiseBase;
  void return_void() {}
};

}  // namespace detail

template <class T>
class [[nodiscard]] Task {
public:
  using promise_type = detail::Promise<T>;
  using Result = T;

  explicit Task(detail::StateRef<T> state) : _state(std::move(state)) {}

  bool IsDone() const { return _state->IsDone(); }
  bool HasFailed() const { return _state->IsDone() && _state->Error(); }

  /// Says that nobody awaits it.
  void Forget() const {}

  detail::TaskAwaiter<T> operator co_await() const { return detail::TaskAwaiter<T>(_state); }

private:
  detail::StateRef<T> _state;
};

template <class T, class... Parameters>
struct std::coroutine_traits<Task<T>, Parameters...> : detail::CheckedCoroutine<detail::Promise<T>, Parameters...> {};

/// The other end of a task: whoever holds it decides when those who await it go on. The first completion wins, later
/// ones are ignored. When the last copy goes without one, the waits end as cancelled.
template <class T = void>
class Completion {
public:
  Completion() = default;

  /// Those who wait go on inside this call.
  template <class... Value>
  void Set(Value&&... value) const {
    StateRef state = _source->state;
    if (state->IsDone()) return;
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
    state->Finish();
  }
  void Fail(std::exception_ptr error) const {
    StateRef state = _source->state;
    if (!state->IsDone()) state->Fail(std::move(error));
  }
  void Cancel() const { Fail(std::make_exception_ptr(Cancelled())); }

  bool IsDone() const { return _source->state->IsDone(); }
  /// Whether anybody awaits its task or still holds it.
  bool IsWanted() const { return _source->state->IsShared(); }
  Task<T> Wait() const { return Task<T>(_source->state); }
  detail::TaskAwaiter<T> operator co_await() const { return detail::TaskAwaiter<T>(_source->state); }

private:
  using StateRef = detail::StateRef<T>;
  struct Source : Object {
    StateRef state;
    ~Source() override {
      if (!state->IsDone()) state->Abandon();
    }
  };
  Ref<Source> _source = New<Source>();
};

/// Runs a lambda that is a coroutine and keeps its captures alive until it ends.
template <class Lambda>
auto Run(Lambda lambda) -> Task<typename std::invoke_result_t<Lambda&>::Result> {
  detail::KeptLambda<Lambda>();
  co_return co_await lambda();
}

/// Makes such a lambda fit to be stored or passed on as a callback: each call keeps a copy of it alive.
template <class Lambda>
auto Kept(Lambda lambda) {
  detail::KeptLambda<Lambda>();
  return [lambda = std::move(lambda)](auto... arguments) {
    return Run([lambda, ... arguments = std::move(arguments)]() mutable { return lambda(std::move(arguments)...); });
  };
}

/// Ends when all have ended; then fails with the first error in the list. The results are in the tasks.
Task<> WhenAll(std::vector<Task<>> tasks);

/// The place of the task that ends first; of several that have ended, the first in the list. The others go on, but are
/// no longer awaited. An empty list is an error.
Task<int32_t> WhenAny(std::vector<Task<>> tasks);

namespace detail {
template <class T>
Task<> WithoutResult(Task<T> task) {
  co_await task;
}
inline Task<> WithoutResult(Task<> task) { return task; }
}  // namespace detail

template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
  std::vector<Task<>> ends;
  for (auto& task : tasks) ends.push_back(detail::WithoutResult(task));
  co_await WhenAll(std::move(ends));
  std::vector<T> results;
  for (auto& task : tasks) results.push_back(co_await task);
  co_return results;
}

template <class First, class... Others>
Task<> WhenAll(Task<First> first, Task<Others>... others) {
  return WhenAll(std::vector<Task<>>{detail::WithoutResult(first), detail::WithoutResult(others)...});
}

template <class First, class... Others>
Task<int32_t> WhenAny(Task<First> first, Task<Others>... others) {
  return WhenAny(std::vector<Task<>>{detail::WithoutResult(first), detail::WithoutResult(others)...});
}

#pragma once
#include <coroutine>
#include <vector>

#include "engine/core/Handle.h"
#include "engine/core/Task.h"

/// A timed sequence that belongs to a component and ends with it:
///
///   Routine Warning::Blink() {
///     for (;;) {
///       Toggle();
///       co_await Delay(0.5f, Clock::Real);
///     }
///   }
///   StartRoutine(Blink());
///
/// Unlike a task it can be stopped from outside: its locals are destroyed, and what it awaited goes on without it.
/// Another routine that it awaits, `co_await Blink();`, is a part of it: that is stopped too, and its error comes here.
class [[nodiscard]] Routine {
public:
  class State : public Object {
  public:
    bool IsRunning() const { return bool(_coroutine); }
    /// Harmless when it has ended. Called from inside the routine, it ends at the next wait.
    void Stop();

  private:
    friend class Routine;
    friend class Routines;
    void Start();
    std::coroutine_handle<> _coroutine;
    bool _insideStep = false, _stopped = false;
    std::optional<Completion<>> _end;  // where another routine awaits it
  };

  struct promise_type {
    promise_type() = default;
    template <class Self, class... Arguments>
      requires std::is_base_of_v<Object, std::remove_cvref_t<Self>>
    explicit promise_type(Self& owner, Arguments&&...) : self(const_cast<std::remove_cv_t<Self>*>(&owner)) {}

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct Final {
      bool await_ready() noexcept { return false; }
      void await_suspend(std::coroutine_handle<promise_type> coroutine) noexcept;
      void await_resume() noexcept {}
    };
    Final final_suspend() noexcept { return {}; }

    /// Notes when the routine is inside one of its steps, and ends it where it was stopped meanwhile.
    template <class Awaiter>
    struct Step {
      Awaiter awaiter;
      State* state;
      bool await_ready() {
        if (state->_stopped) throw Cancelled();
        return awaiter.await_ready();
      }
      void await_suspend(std::coroutine_handle<> coroutine) {
        state->_insideStep = false;
        awaiter.await_suspend(coroutine);
      }
      auto await_resume() {
        state->_insideStep = true;
        return awaiter.await_resume();
      }
    };
    /// A task, a completion or a tween.
    template <class Awaited>
    auto await_transform(const Awaited& awaited) -> Step<decltype(awaited.operator co_await())> {
      return {awaited.operator co_await(), state.get()};
    }

    struct Inner : Step<detail::TaskAwaiter<void>> {
      Ref<State> inner;
      ~Inner() { inner->Stop(); }
    };
    Inner await_transform(Routine routine);

    Ref<Object> self;
    Ref<State> state;
    std::exception_ptr error;
  };

  Routine(Routine&&) = default;
  ~Routine() {
    if (_state) _state->Stop();  // never started
  }

private:
  friend class Routines;
  explicit Routine(Ref<State> state) : _state(std::move(state)) {}
  Ref<State> _state;
};

template <class... Parameters>
struct std::coroutine_traits<Routine, Parameters...> : detail::CheckedCoroutine<Routine::promise_type, Parameters...> {
};

/// The running routines of one component.
class Routines {
public:
  Routines() = default;
  Routines(const Routines&) = delete;
  ~Routines() { StopAll(); }

  /// Runs the first stretch inside this call. The answer is empty where the routine ended in it.
  Handle<Routine::State> Start(Routine routine);
  void StopAll();

private:
  std::vector<Ref<Routine::State>> _running;
};

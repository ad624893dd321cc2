/*
 * Drives a coroutine through the State that it shares with its holders. Start resumes it; its
 * frame is destroyed either by Stop or, when the body has ended, by the final suspension. Both
 * clear the handle first, so that a Stop called during the destruction finds nothing to destroy
 * again.
 */
#include "engine/core/Routine.h"

Routine Routine::promise_type::get_return_object() {
  state = New<State>();
  state->_coroutine = std::coroutine_handle<promise_type>::from_promise(*this);
  return Routine(state);
}

void Routine::promise_type::Final::await_suspend(std::coroutine_handle<promise_type> coroutine) noexcept {
  Ref<State> state = coroutine.promise().state;
  state->_insideStep = false;
  state->_coroutine = nullptr;
  // Taken out before destroy, which frees the promise and the error in it.
  std::exception_ptr error = std::move(coroutine.promise().error);
  coroutine.destroy();
  if (state->_end) {
    error ? state->_end->Fail(error) : state->_end->Set();
  } else if (error) {
    ReportError(error);
  }
}

Routine::promise_type::Inner Routine::promise_type::await_transform(Routine routine) {
  Ref<State> inner = std::exchange(routine._state, nullptr);
  // Must precede Start: a routine that fails in its first stretch would otherwise report its error
  // instead of passing it on.
  inner->_end.emplace();
  if (!state->_stopped) inner->Start();
  return {{inner->_end->operator co_await(), state.get()}, inner};
}

void Routine::State::Start() {
  _insideStep = true;
  _coroutine.resume();
}

void Routine::State::Stop() {
  Ref<State> keep(this);  // the coroutine may hold the last reference
  _stopped = true;
  // A coroutine inside a step can't be destroyed; its next co_await sees _stopped and throws
  // Cancelled.
  if (_coroutine && !_insideStep) std::exchange(_coroutine, nullptr).destroy();
}

Handle<Routine::State> Routines::Start(Routine routine) {
  std::erase_if(_running, [](auto& state) { return !state->IsRunning(); });
  Ref<Routine::State> state = std::exchange(routine._state, nullptr);
  // Listed before it starts, so that StopAll called during the first stretch reaches it.
  _running.push_back(state);
  state->Start();
  return state->IsRunning() ? Handle<Routine::State>(state) : nullptr;
}

void Routines::StopAll() {
  for (auto& state : std::exchange(_running, {})) state->Stop();
}

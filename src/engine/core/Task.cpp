/*
 * Keeps suspended coroutines in two linked lists, one for each task and one for the whole program,
 * and resumes them when their task ends or everything is cancelled. A wait enters both lists as
 * its coroutine suspends and leaves both before it goes on. `WhenAll` and `WhenAny` build on plain
 * awaiting.
 */
#include "engine/core/Task.h"

#include <memory>

#include "engine/core/FrameLoop.h"
#include "engine/core/Routine.h"

namespace detail {
namespace {
Wait* firstOfAll = nullptr;
Wait* lastOfAll = nullptr;
bool cancellingAll = false;
}  // namespace

Wait::Wait(TaskState& state) : _state(state) {}

Wait::~Wait() {
  if (_waiter) Unlink();
}

void Wait::Suspend(std::coroutine_handle<> waiter) {
  _waiter = waiter;
  (_state._lastWait ? _state._lastWait->_nextOfTask : _state._firstWait) = this;
  _state._lastWait = this;
  _previous = lastOfAll;
  (lastOfAll ? lastOfAll->_next : firstOfAll) = this;
  lastOfAll = this;
}

// Walks the task's list for the predecessor, as that list is linked forwards only. A null
// `_waiter` marks a wait that isn't linked.
void Wait::Unlink() {
  Wait* before = nullptr;
  for (Wait* wait = _state._firstWait; wait != this; wait = wait->_nextOfTask) before = wait;
  (before ? before->_nextOfTask : _state._firstWait) = _nextOfTask;
  if (_state._lastWait == this) _state._lastWait = before;
  (_previous ? _previous->_next : firstOfAll) = _next;
  (_next ? _next->_previous : lastOfAll) = _previous;
  _waiter = nullptr;
}

void Wait::Resume() {
  auto waiter = _waiter;
  // Must come before the resume: the coroutine may end there and destroy its frame, this wait
  // included.
  Unlink();
  waiter.resume();
}

void Wait::CancelAll() {
  // While this is set `await_ready` says yes, so resumed coroutines add no waits and the loop runs
  // dry.
  cancellingAll = true;
  while (firstOfAll) firstOfAll->Resume();
  cancellingAll = false;
}

bool Wait::IsCancellingAll() { return cancellingAll; }

TaskState::~TaskState() {
  if (_error && !_errorSeen) ReportError(_error);
}

void TaskState::Fail(std::exception_ptr error) {
  _error = std::move(error);
  Finish();
}

void TaskState::Finish() {
  _done = true;
  ResumeAll();
}

void TaskState::ResumeAll() {
  while (_firstWait) _firstWait->Resume();
}

void TaskState::Abandon() {
  _error = std::make_exception_ptr(Cancelled());
  _done = true;
  if (!_firstWait) return;
  // The caller may hold the last reference, so the posted call carries one of its own.
  Retain();
  std::shared_ptr<TaskState> hold(this, [](TaskState* state) { state->Release(); });
  FrameLoop::Post([hold] { hold->ResumeAll(); });
}
}  // namespace detail

Task<> WhenAll(std::vector<Task<>> tasks) {
  std::exception_ptr firstError;
  for (auto& task : tasks) {
    try {
      co_await task;
    } catch (...) {
      // Kept for later, so that the tasks behind it are awaited too.
      if (!firstError) firstError = std::current_exception();
    }
  }
  if (firstError) std::rethrow_exception(firstError);
}

namespace {
Routine Announce(Task<> task, Completion<int32_t> first, int32_t place) {
  try {
    co_await task;
  } catch (...) {
    first.Fail(std::current_exception());
  }
  // Changes nothing after a failure: the first completion wins.
  first.Set(place);
}
}  // namespace

Task<int32_t> WhenAny(std::vector<Task<>> tasks) {
  if (tasks.empty()) throw std::invalid_argument("WhenAny needs at least one task");
  Completion<int32_t> first;
  Routines waits;  // those for the others end with this call
  for (size_t i = 0; i < tasks.size() && !first.IsDone(); ++i) waits.Start(Announce(tasks[i], first, int32_t(i)));
  co_return co_await first;
}

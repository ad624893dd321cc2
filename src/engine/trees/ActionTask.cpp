/*
 * Carries an action from its start to its single stop, with `_running` deciding which hooks still
 * get called.
 */
#include "engine/trees/ActionTask.h"

#include "engine/trees/TreeRunner.h"

void ActionTask::EndAction(bool success) {
  if (!_running) return;
  _succeeded = success;
  Stop(false);
}

Handle<Routine::State> ActionTask::StartRoutine(Routine routine) { return Runner().StartRoutine(std::move(routine)); }

void ActionTask::Begin() {
  if (!_initialized) {
    std::string error = OnInit();
    if (!error.empty()) throw std::runtime_error(error);
    _initialized = true;
  }
  // Set before `OnExecute`, so that an `EndAction` from within that hook takes effect.
  _running = true;
  OnExecute();
}

TreeStatus ActionTask::Tick() {
  if (_running) OnUpdate();
  if (_running) return TreeStatus::Running;
  return _succeeded ? TreeStatus::Success : TreeStatus::Failure;
}

void ActionTask::OnTreePause(bool paused) {
  if (_running) Guard([&] { paused ? OnPause() : OnResume(); });
}

void ActionTask::Stop(bool interrupted) {
  if (!std::exchange(_running, false)) return;
  // `OnStopped` may drop the last other reference to the task.
  Ref<ActionTask> keep(this);
  Guard([&] { OnStopped(interrupted); });
}

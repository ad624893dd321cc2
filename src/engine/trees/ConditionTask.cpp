/*
 * Answers within one tick; after an error from `OnInit`, the next tick calls it again.
 */
#include "engine/trees/ConditionTask.h"

TreeStatus ConditionTask::Tick() {
  if (!_initialized) {
    std::string error = OnInit();
    if (!error.empty()) throw std::runtime_error(error);
    _initialized = true;
  }
  return OnCheck() != Inverted ? TreeStatus::Success : TreeStatus::Failure;
}

#include "engine/trees/TreeNode.h"

#include "engine/core/Log.h"
#include "engine/trees/TreeRunner.h"

TreeStatus TreeNode::Execute() {
  try {
    return ExecuteOnce();
  } catch (const Destroyed&) {  // Whom the node dealt with has gone. That is no error, but the node can't go on.
    ReportError(std::current_exception());
  } catch (...) {
    Report(std::current_exception());
  }
  bool wasStopped = _status != TreeStatus::Running;
  Reset();
  return wasStopped ? _status : _status = TreeStatus::Failure;
}

/// The node may well fail again in the next frame.
void TreeNode::Report(const std::exception_ptr& error) {
  const std::string text = _place + ": " + ErrorText(error);
  if (text != std::exchange(_lastError, text)) Log(LogLevel::Error, text, ErrorPlace(error));
}

// A hook may stop the tree it runs in. Every node on the way down to it is `Running` then and becomes `Resting`; each
// sees that when the hook returns, and answers so.
TreeStatus TreeNode::ExecuteOnce() {
  if (_status != TreeStatus::Running) {
    _status = TreeStatus::Running;
    _start = Runner().TreeTime();
    Begin();
    if (_status != TreeStatus::Running) return _status;
  }
  TreeStatus status = Tick();
  if (_status == TreeStatus::Running) _status = status;
  return _status;
}

void TreeNode::Reset() {
  if (_status != TreeStatus::Running) return;
  _status = TreeStatus::Resting;
  Interrupt();
  for (auto& child : _children) child->Reset();
}

void TreeNode::Pause(bool paused) {
  if (_status != TreeStatus::Running) return;
  OnTreePause(paused);
  for (auto& child : _children) child->Pause(paused);
}

float TreeNode::ElapsedTime() const { return float(Runner().TreeTime() - _start); }

/*
 * Executes its own copy of a tree once a frame while `_running` is set and `_paused` is not.
 * Stopping clears both and resets the root; a tree that does not repeat clears `_running` when it
 * ends.
 */
#include "engine/trees/TreeRunner.h"

#include "engine/core/Time.h"

void TreeRunner::SetTree(Ref<BehaviourTree> tree) {
  // The old copy is reset while `_root` still points to it.
  StopTree();
  _tree = std::move(tree);
  _root = _tree ? _tree->Copy(*this, *GetNode().Ensure<Blackboard>()) : nullptr;
}

void TreeRunner::StartTree() {
  if (!_root) return;
  _running = true;
  if (std::exchange(_paused, false)) _root->Pause(false);
}

void TreeRunner::StopTree() {
  _running = _paused = false;
  if (_root) _root->Reset();
}

void TreeRunner::PauseTree() {
  if (!_running || std::exchange(_paused, true)) return;
  _root->Pause(true);
}

void TreeRunner::RestartTree() {
  StopTree();
  StartTree();
}

void TreeRunner::OnEnable() {
  if (_path.empty()) return;
  if (!_tree) SetTree(BehaviourTree::Load(_path));
  StartTree();
}

void TreeRunner::Update() {
  if (!_running || _paused) return;
  _time += Time::Delta();
  Ref<TreeNode> root = _root;  // a task may exchange the tree
  TreeStatus status = root->Execute();
  if (status != TreeStatus::Running && status != TreeStatus::Resting && !_tree->Repeats()) _running = false;
}

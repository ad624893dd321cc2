#pragma once
#include "engine/core/Fields.h"

class TreeRunner;

/// What a tree node answers to its parent. A parent passes over a child that answers `Optional`, as if it weren't
/// there. `Resting` means that the node has not run, or was stopped before its end.
enum class TreeStatus { Resting, Running, Success, Failure, Optional };

/// A node of a behaviour tree. Each runner has its own copy of the tree, whose nodes run many times: what a field holds
/// at the end of one run is there at the start of the next.
///
/// What acts in the game derives from `ActionTask`, what asks about it from `ConditionTask`, what changes one other
/// node from `TreeDecorator`.
class TreeNode : public Object {
public:
  /// How often a random parent takes this child, in comparison with the others.
  float Weight = 1;
  FIELDS(Weight)

  /// Runs the node's share of a frame, from the start where it isn't running. A node in which an error occurs is
  /// stopped and fails; the error is reported once, with the node's place in its file.
  TreeStatus Execute();
  /// Stops the node where it runs, with all that runs below it.
  void Reset();
  /// Tells what runs in this node that the tree pauses or goes on.
  void Pause(bool paused);

protected:
  /// Throws `Destroyed` once the runner has gone.
  TreeRunner& Runner() const { return *_runner; }
  const std::vector<Ref<TreeNode>>& Children() const { return _children; }
  /// For how long the node has been running, in seconds of the game clock without pauses.
  float ElapsedTime() const;

  /// How many children the node can have.
  virtual size_t Room() const { return 0; }
  /// When the node starts.
  virtual void Begin() {}
  /// Each frame while the node runs, in the first one right after `Begin`.
  virtual TreeStatus Tick() = 0;
  /// When the node is stopped before its own end; its children are stopped afterwards.
  virtual void Interrupt() {}
  virtual void OnTreePause(bool paused) {}

private:
  friend class BehaviourTree;
  friend class TreeReader;
  TreeStatus ExecuteOnce();
  void Report(const std::exception_ptr& error);

  std::vector<Ref<TreeNode>> _children;
  Handle<TreeRunner> _runner;
  std::string _place;  // file, line and element
  std::string _lastError;
  double _start = 0;
  TreeStatus _status = TreeStatus::Resting;
};

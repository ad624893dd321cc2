#pragma once
#include "engine/core/ContentName.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/trees/Blackboard.h"

/// Runs a behaviour tree on its node, a step each frame. A tree that code gives it waits to be started; one that a
/// prefab names starts whenever the node becomes active: `<TreeRunner path="BehaviourTree/Wolf"/>`.
///
/// A tree can be stopped, exchanged and started again at any moment, also by its own tasks; a start inside a task takes
/// effect in the next frame. Stopping it, deactivating or destroying the node calls the stop hook of all tasks that
/// run.
class TreeRunner : public Component {
public:
  /// Stops the old tree and takes a fresh copy of the new one; null leaves the runner without any.
  void SetTree(Ref<BehaviourTree> tree);
  const Ref<BehaviourTree>& Tree() const { return _tree; }
  /// This runner's copy of it; null without a tree.
  const Ref<TreeNode>& Root() const { return _root; }

  /// Starts the tree, or lets it go on where it was paused. Without a tree, or when it runs already, nothing happens.
  void StartTree();
  void StopTree();
  void PauseTree();
  void RestartTree();

  /// True of a paused one, too.
  bool IsRunning() const { return _running; }
  bool IsPaused() const { return _paused; }

  /// For how long the trees of this runner have been running, in seconds of the game clock.
  double TreeTime() const { return _time; }

private:
  TreePath _path;
  FIELDS(_path)

private:
  void OnEnable() override;
  void Update() override;
  void OnDisable() override { StopTree(); }
  void OnDestroy() override { StopTree(); }

  Ref<BehaviourTree> _tree;
  Ref<TreeNode> _root;
  bool _running = false, _paused = false;
  double _time = 0;
};

#pragma once
#include <string>

#include "engine/core/Routine.h"
#include "engine/trees/TreeNode.h"

/// Something that a character does. Hooks, in their order:
/// - `OnInit` once, before the first execute; a text that it returns is an error, with which the node fails;
/// - `OnExecute` each time the node starts;
/// - `OnUpdate` in the same tick, then each frame, until the action ends;
/// - `OnStopped`, which calls `OnStop`, exactly once at the end, whoever brings it about.
///
/// An action lasts until it calls `EndAction`, from a hook or from anything it started. Timers, subscriptions and
/// operations that it started go on when the tree pauses or the action is stopped: `OnStop` ends what must not.
class ActionTask : public TreeNode {
public:
  bool IsRunning() const { return _running; }

protected:
  virtual std::string OnInit() { return ""; }
  virtual void OnExecute() {}
  virtual void OnUpdate() {}
  /// `interrupted` tells that the action didn't end by itself.
  virtual void OnStopped(bool interrupted) { OnStop(); }
  virtual void OnStop() {}
  virtual void OnPause() {}
  virtual void OnResume() {}

  /// Ends the action; without effect where it isn't running any more.
  void EndAction(bool success = true);
  /// Runs a routine on the character's node. It ends with the node's activity, not with the action.
  Handle<Routine::State> StartRoutine(Routine routine);

private:
  void Begin() final;
  TreeStatus Tick() final;
  void Interrupt() final { Stop(true); }
  void OnTreePause(bool paused) final;
  void Stop(bool interrupted);

  bool _initialized = false, _running = false, _succeeded = false;
};

#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Routine.h"

class Node;

/// What a component that keeps something derived from its node has to know.
/// `Components`: one came, went or was switched; `Children`: the same, or they have another order; `Parent`: somewhere
/// above the node there is another parent.
enum class NodeChange { Place, Layer, Parent, Children, Components };

/// A piece of behaviour on a node. The node owns it; others refer to it by `Handle`.
///
/// Hooks run on the main thread, each error in one is reported and ends that hook only:
/// - `Awake` once, when the node is active in its scene for the first time, inside the call that brought this about;
/// - `OnEnable` and `OnDisable` whenever the component becomes active or ceases to be;
/// - `Start` once, before the first update or late update;
/// - `FixedUpdate` each physics step, `Update` each frame, `LateUpdate` when all updates and animations are done;
/// - `OnDestroy` once, also where the node was never active. Handles to the component still work inside it.
/// An update hook that isn't overridden costs nothing.
class Component : public Object {
public:
  /// Throws `Destroyed` once the node has gone.
  Node& GetNode() const { return *_node; }

  /// Its own switch; the node may still be inactive.
  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  /// Enabled, on a node that is active in its scene.
  bool IsActive() const { return _active; }

  /// Removes this component from its node.
  void Destroy();
  bool IsDestroyed() const { return _destroyed; }

  /// Runs the routine until it ends, or the node is deactivated or destroyed. On an inactive node none starts.
  Handle<Routine::State> StartRoutine(Routine routine);
  void StopRoutines() { _routines.StopAll(); }

  /// For whoever writes fields while the game runs, as animations do.
  void FieldsChanged() { OnFieldsSet(); }

  /// Another component of the same node.
  template <class T>
  Handle<T> Get() const;

  /// Whether the element of a prefab that names this class stands for a node of its own (a text, an image, a mesh) or
  /// adds behaviour to the node around it.
  virtual bool MakesNode() const { return false; }

protected:
  /// At the moment it is added, before any field is set: the place to add components that this one rests on.
  virtual void OnAdded() {}
  /// After fields have been written from outside: those of a prefab or a template, or by an animation.
  virtual void OnFieldsSet() {}

  virtual void Awake() {}
  virtual void OnEnable() {}
  virtual void Start() {}
  virtual void FixedUpdate() { _hooks &= ~HookFixedUpdate; }
  virtual void Update() { _hooks &= ~HookUpdate; }
  virtual void LateUpdate() { _hooks &= ~HookLateUpdate; }
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  /// Runs `Awake` and `OnEnable` now where the node has just become active and their turn is still to come: for
  /// operations that the hooks of a parent may call, and that `OnEnable` would undo.
  void CatchUp();
  /// From now on `OnNodeChanged` is called.
  void WatchNode();
  /// Called inside the change. After a change of place there is no other one until somebody has asked where the node
  /// is.
  virtual void OnNodeChanged(NodeChange change) {}
  /// The app went to the background or came back.
  virtual void OnPause(bool paused) {}

  /// The app ends after this frame; everything still works.
  virtual void OnQuit() {}

  /// Late updates run in ascending order: cameras come before what follows them.
  virtual int32_t LateOrder() const { return 0; }

private:
  friend class Node;
  friend class Scenes;
  friend class PrefabReader;
  friend class NodeCopier;
  enum Hook : uint8_t { HookFixedUpdate = 1, HookUpdate = 2, HookLateUpdate = 4 };

  void Refresh(bool nodeActive);  ///< Runs the hooks that follow from a change of activity.

  Handle<Node> _node;
  Component* _nextWatcher = nullptr;                               // of the same node
  uint8_t _hooks = HookFixedUpdate | HookUpdate | HookLateUpdate;  // those that may do something
  uint8_t _listed = 0;                                             // those that are called
  bool _enabled = true, _awake = false, _active = false, _started = false, _destroyed = false;
  Routines _routines;
};

#include "engine/scene/Node.h"  // the other half: neither is of use without the other

/*
 * Turns the component's own switch, its node's activity and its destruction into hook calls.
 * SetEnabled, CatchUp, Destroy and the node's activity pass all lead to Refresh, which compares
 * the wanted state with _active and calls OnEnable or OnDisable only where they differ. Flags are
 * set before the hook that belongs to them, since a hook may call back into the same methods.
 */
#include "engine/scene/Component.h"

#include "engine/scene/Scenes.h"

void Component::SetEnabled(bool enabled) {
  if (enabled == _enabled) return;
  _enabled = enabled;
  if (!_node || _destroyed) return;
  for (Component* watcher = _node->_watchers; watcher; watcher = watcher->_nextWatcher) {
    if (watcher != this) watcher->OnNodeChanged(NodeChange::Components);  // itself it needn't tell
  }
  if (_awake) Refresh(_node->IsActive());  // else its turn is still to come
}

void Component::Refresh(bool nodeActive) {
  Ref<Component> keep(this);
  if (nodeActive && !_awake) {
    // Set first, so that a Refresh from inside Awake doesn't call it again.
    _awake = true;
    Guard([this] { Awake(); });
    nodeActive = !_destroyed && _node && _node->IsActive();  // the hook may have changed it
  }
  bool active = nodeActive && _enabled;
  if (active == _active) return;
  _active = active;
  if (active) {
    Scenes::CallHooksOf(*this);
    Guard([this] { OnEnable(); });
  } else {
    Guard([this] { OnDisable(); });
  }
}

void Component::Destroy() {
  if (_destroyed) return;
  Ref<Component> keep(this);
  _destroyed = true;
  Refresh(false);
  _routines.StopAll();
  Guard([this] { OnDestroy(); });
  std::erase_if(_node->_components, [this](auto& component) { return component == this; });
  // The place holds null where this component never watched its node.
  if (Component** place = _node->PlaceOfWatcher(this); *place) *place = _nextWatcher;
  _node->TellWatchers(NodeChange::Components);
  MarkDestroyed();
  Scenes::FreeLater(keep);
}

Handle<Routine::State> Component::StartRoutine(Routine routine) {
  if (_destroyed || !_node || !_node->IsActive()) return {};
  return _routines.Start(std::move(routine));
}

void Component::CatchUp() {
  if (!_active && !_destroyed && _node && _node->IsActive()) Refresh(true);
}

// One that watches already is found at its own place, so a second call adds nothing.
void Component::WatchNode() { *_node->PlaceOfWatcher(this) = this; }

#pragma once
#include <deque>

#include "engine/scene/Node.h"

/// Copies of one template that are used again and again. Waiting ones stand, inactive, below the pool's parent.
/// A copy of an active template has been active for a moment when it is handed out first: its components are awake, and
/// what the renter sets is not overwritten by their first hooks.
class NodePool : public Object {
public:
  /// A template outside any scene, such as a prefab's, is kept alive: its bundle may close meanwhile.
  NodePool(Handle<Node> original, Handle<Node> parent);

  /// The copy that has waited longest, or a new one; inactive either way.
  Handle<Node> Rent();
  /// Deactivates it and takes it back. A second return of the same copy is ignored, as is one that was destroyed.
  void Return(Handle<Node> copy);
  /// Makes copies ahead, a few each frame.
  Task<> PreloadAsync(int32_t count, int32_t perFrame);
  /// Keeps at least one and at most this part of those that wait, and destroys the oldest.
  void Shrink(float keep = 0.3f);
  void Clear();
  int32_t Waiting() const { return int32_t(_waiting.size()); }

private:
  Handle<Node> Make();
  Handle<Node> _original, _parent;
  Ref<Node> _kept;
  std::deque<Handle<Node>> _waiting;
};

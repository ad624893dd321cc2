/*
 * Keeps the tree of nodes and carries changes of links, activity, layers and destruction through
 * it. Activity changes in two passes: flags are marked through the subtree, then hooks are called
 * from the top down. Hooks may call back and alter the tree, so the methods that run them hold a
 * Ref to what they work on and look at the lists anew. SetParent and Attach tell the watchers
 * before any activity hook runs.
 */
#include "engine/scene/Node.h"

#include <algorithm>
#include <unordered_set>

#include "engine/scene/Layers.h"
#include "engine/scene/Scenes.h"

namespace {
/// Tags are few and compared often: each text stands once.
const std::string* TagText(std::string_view tag) {
  // Elements of an unordered_set keep their address when it grows, so the pointers that nodes hold
  // stay valid.
  static std::unordered_set<std::string> tags;
  return &*tags.emplace(tag).first;
}

/// Runs `visit` for each item that `isDue`. Hooks may change the list meanwhile; each change starts the search anew.
template <class T, class IsDue, class Visit>
void VisitAllDue(const std::vector<Ref<T>>& items, IsDue isDue, Visit visit) {
  for (size_t i = 0; i < items.size();) {
    if (!isDue(*items[i])) {
      ++i;
      continue;
    }
    // Holds the item while its hook may take it out of the list.
    Ref<T> item = items[i];
    visit(*item);
    // Starting again from 0 repeats no finished work, since an item that has been served is no
    // longer due.
    i = i < items.size() && items[i] == item ? i + 1 : 0;
  }
}
}  // namespace

Node::Node(std::string name) : _name(std::move(name)), _tag(TagText("")) {}

Node::~Node() {
  // A child that somebody else still refers to outlives this node and would otherwise point to
  // freed memory.
  for (auto& child : _children) child->_parent = nullptr;
}

Ref<Node> Node::Make(std::string name) { return New<Node>(std::move(name)); }

Handle<Node> Node::Create(std::string name) { return Create(std::move(name), Scenes::Active()->Top()); }

Handle<Node> Node::Create(std::string name, Node& parent) {
  Ref<Node> node = Make(std::move(name));
  node->SetParent(&parent, false);
  return node;
}

// ---- Tree

Handle<Node> Node::Parent() const { return _parent && !_parent->_scene ? _parent : nullptr; }

// Only the top node knows its scene, so this climbs the whole way up.
Scene* Node::GetScene() const {
  const Node* top = this;
  while (top->_parent) top = top->_parent;
  return top->_scene;
}

void Node::SetParent(Node* parent, bool keepWorldPlace) {
  if (!parent) parent = &Scenes::Active()->Top();
  if (_destroyed || parent->_destroyed) ThrowDestroyed();
  // Starts at the new parent itself, so a node can't become its own parent either.
  for (Node* above = parent; above; above = above->_parent) {
    if (above == this) throw std::logic_error("a node can't be placed below itself: " + _name);
  }
  // Unlink drops the old parent's reference, which may be the last one.
  Ref<Node> keep(this);
  // Read before the links change: afterwards the same calls would answer for the new parent.
  Mat4 place = keepWorldPlace ? LocalToWorld() : Mat4(1);
  Quat rotation = keepWorldPlace ? Rotation() : Quat(1, 0, 0, 0);
  Vec3 scale = keepWorldPlace ? WorldScale() : Vec3(1);

  Unlink();
  Link(parent);
  TellWatchers(NodeChange::Parent, true);
  if (keepWorldPlace) {
    Vec3 above = parent->WorldScale();
    // With a world scale of 6 below a parent of 2 the local scale becomes 3. Below a scale of 0
    // there is nothing to divide by, so the world value is taken as it is.
    for (int i = 0; i < 3; ++i) _scale[i] = above[i] == 0 ? scale[i] : scale[i] / above[i];
    SetPosition(Vec3(place[3]));
    SetRotation(rotation);
    // The scale was written directly, and the two setters mark nothing where their value stays the
    // same.
    MarkMoved();
  }
  // Comes last, so that hooks find the node at its final place.
  RefreshActivity();
}

// Expects a node without a parent and leaves activity alone; SetParent refreshes that afterwards.
void Node::Link(Node* parent) {
  _parent = parent;
  parent->_children.push_back(Ref(this));
  parent->TellWatchers(NodeChange::Children);
  MarkMoved();
}

// The caller must hold a reference, as the parent's goes here.
void Node::Unlink() {
  if (!_parent) return;
  Node* parent = std::exchange(_parent, nullptr);
  auto& siblings = parent->_children;
  siblings.erase(std::ranges::find_if(siblings, [this](auto& child) { return child == this; }));
  parent->TellWatchers(NodeChange::Children);
}

int32_t Node::SiblingIndex() const {
  if (!_parent) return 0;
  return int32_t(std::ranges::find_if(_parent->_children, [this](auto& child) { return child == this; }) -
                 _parent->_children.begin());
}

void Node::SetSiblingIndex(int32_t index) {
  if (!_parent) return;
  auto& siblings = _parent->_children;
  auto from = siblings.begin() + SiblingIndex();
  // With A B C D, moving A to 2 gives B C A D, and moving D to 1 gives A D B C. Any larger index
  // is clamped to the last place.
  auto to = siblings.begin() + std::clamp<int32_t>(index, 0, int32_t(siblings.size()) - 1);
  if (from < to) std::rotate(from, from + 1, to + 1);
  if (to < from) std::rotate(to, from, from + 1);
  if (to != from) _parent->TellWatchers(NodeChange::Children);
}

void Node::KeepAcrossScenes() { SetParent(&Scenes::Permanent()->Top()); }

// ---- Activity

void Node::SetActive(bool active) {
  if (_selfActive == active) return;
  _selfActive = active;
  RefreshActivity();
}

void Node::RefreshActivity() {
  MarkActivity();
  if (_awaitsHooks) CallActivityHooks();
}

/// All nodes know before any hook runs: that of a parent may start a routine on a child, or a trigger.
void Node::MarkActivity() {
  // The parent's flag is already up to date here, because marking goes downwards.
  bool active = _selfActive && !_destroyed && (_parent ? _parent->_active : _scene != nullptr);
  if (active == _active) return;
  _active = active;
  _awaitsHooks = true;
  for (auto& child : _children) child->MarkActivity();
}

void Node::CallActivityHooks() {
  Ref<Node> keep(this);
  _awaitsHooks = false;
  VisitAllDue(
      _components,
      [this](Component& component) {
        bool isActive = _active && !component._destroyed;
        // The second condition wakes disabled components too: they get Awake but no OnEnable.
        return component._active != (isActive && component._enabled) || (isActive && !component._awake);
      },
      [this](Component& component) { component.Refresh(_active && !component._destroyed); });
  // Routines depend on the node's activity and not on the component's switch, so those of disabled
  // components have to be stopped here as well.
  for (size_t i = 0; i < _components.size() && !_active; ++i) _components[i]->StopRoutines();
  VisitAllDue(
      _children, [](Node& child) { return child._awaitsHooks; }, [](Node& child) { child.CallActivityHooks(); });
}

// ---- End

void Node::Destroy() {
  if (_destroyed) return;
  _destroyed = true;
  Ref<Node> keep(this);
  RefreshActivity();
  CallDestroyHooks();
  Unlink();
  MarkAllDestroyed();
  Scenes::FreeLater(keep);
}

void Node::DestroyChildren() {
  // Goes through a copy of the list, since each Destroy removes its node from the original.
  for (auto& child : std::vector(_children)) child->Destroy();
}

void Node::CallDestroyHooks() {
  for (size_t i = 0; i < _components.size(); ++i) {
    Ref<Component> component = _components[i];
    if (component->_destroyed) continue;
    // From here on Destroy on this component returns at once, so OnDestroy can't run twice and the
    // component stays in the list for MarkAllDestroyed.
    component->_destroyed = true;
    Guard([&] { component->OnDestroy(); });
  }
  for (size_t i = 0; i < _children.size(); ++i) {
    Ref<Node> child = _children[i];
    child->_destroyed = true;
    child->CallDestroyHooks();
  }
}

void Node::MarkAllDestroyed() {
  MarkDestroyed();
  for (auto& component : _components) component->MarkDestroyed();
  for (auto& child : _children) child->MarkAllDestroyed();
}

// ---- Look-ups

Handle<Node> Node::Child(std::string_view path) const {
  size_t end = path.find('/');
  for (auto& child : _children) {
    if (child->_name != path.substr(0, end)) continue;
    // The first child of that name decides. For "body/hand" a second "body" isn't tried if the
    // first has no "hand".
    return end == std::string_view::npos ? Handle<Node>(child) : child->Child(path.substr(end + 1));
  }
  return {};
}

Handle<Node> Node::Find(std::string_view name) const {
  for (auto& child : _children) {
    if (child->_name == name) return child;
    if (auto found = child->Find(name)) return found;
  }
  return {};
}

void Node::Attach(Ref<Component> component) {
  if (_destroyed) ThrowDestroyed();
  component->_node = this;
  _components.push_back(component);
  // The component is in the list and knows its node by now, so OnAdded can look up or add others;
  // these come after it.
  component->OnAdded();
  TellWatchers(NodeChange::Components);
  if (_active) component->Refresh(true);
}

/// Where the list of watchers names this one, or where it ends.
Component** Node::PlaceOfWatcher(const Component* watcher) {
  Component** place = &_watchers;
  while (*place && *place != watcher) place = &(*place)->_nextWatcher;
  return place;
}

void Node::TellWatchers(NodeChange change, bool alsoBelow) {
  for (Component* watcher = _watchers; watcher; watcher = watcher->_nextWatcher) watcher->OnNodeChanged(change);
  if (!alsoBelow) return;
  for (auto& child : _children) child->TellWatchers(change, true);
}

// ---- Layer and tag

void Node::SetLayer(int32_t layer, bool alsoBelow) {
  _layer = layer;
  TellWatchers(NodeChange::Layer);
  if (!alsoBelow) return;
  for (auto& child : _children) child->SetLayer(layer, true);
}

void Node::SetLayer(std::string_view name, bool alsoBelow) { SetLayer(Layers::Index(name), alsoBelow); }

void Node::SetTag(std::string_view tag) { _tag = TagText(tag); }

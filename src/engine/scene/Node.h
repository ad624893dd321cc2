#pragma once
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/Handle.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Vector.h"
#include "engine/scene/Component.h"

class Scene;

/// An object of a scene and its place in space. Its parent owns it, and it owns its components.
///
/// Inactive nodes are full objects: finding, setting, moving and subscribing work on them as on any other. Destroying
/// takes effect at once; the memory goes at the end of the frame.
class Node : public Object {
public:
  /// A node in the active scene.
  static Handle<Node> Create(std::string name);
  static Handle<Node> Create(std::string name, Node& parent);
  /// A node outside any scene, which lives as long as the reference: templates, and what is put together before it
  /// shows.
  static Ref<Node> Make(std::string name);
  ~Node() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

  // ---- Tree
  /// Null for the top nodes of a scene.
  Handle<Node> Parent() const;
  /// Becomes the last child; without a parent, a top node of the active scene.
  void SetParent(Node* parent, bool keepWorldPlace = true);
  const std::vector<Ref<Node>>& Children() const { return _children; }
  /// Later siblings are drawn on top.
  int32_t SiblingIndex() const;
  void SetSiblingIndex(int32_t index);
  void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }
  /// Null outside a scene.
  Scene* GetScene() const;
  /// Stays when its scene goes.
  void KeepAcrossScenes();

  /// A copy of the node with all below it, outside any scene. It keeps the present active flags and field values;
  /// references inside it point into the copy; subscriptions and what runs stay with the original.
  Ref<Node> Copy() const;
  /// The same as the last child of a parent.
  Handle<Node> CopyTo(Node& parent) const;

  // ---- Activity
  bool IsSelfActive() const { return _selfActive; }
  /// It and all above it are active, in a scene.
  bool IsActive() const { return _active; }
  void SetActive(bool active);

  void Destroy();
  bool IsDestroyed() const { return _destroyed; }
  void DestroyChildren();

  // ---- Look-ups. Where nothing is found, the handle is empty.
  /// A direct child by name, or one further down by a path: "body/hand".
  Handle<Node> Child(std::string_view path) const;
  /// Depth first in child order: a child, all below it, then the next.
  Handle<Node> Find(std::string_view name) const;

  /// A component by its class, a base class or an interface.
  template <class T>
  Handle<T> Get() const {
    return FindHere<T>();
  }
  template <class T>
  std::vector<Handle<T>> GetAll() const {
    std::vector<Handle<T>> found;
    for (auto& component : _components) {
      if (T* match = Cast<T>(*component)) found.emplace_back(match, *component);
    }
    return found;
  }
  /// In this node or below it, depth first. Inactive nodes are passed over unless asked for.
  template <class T>
  Handle<T> GetBelow(bool alsoInactive = false) const {
    Handle<T> found;
    VisitBelow(alsoInactive, [&](const Node& node) { return bool(found = node.FindHere<T>()); });
    return found;
  }
  template <class T>
  std::vector<Handle<T>> GetAllBelow(bool alsoInactive = false) const {
    std::vector<Handle<T>> found;
    VisitBelow(alsoInactive, [&](const Node& node) {
      for (auto& match : node.GetAll<T>()) found.push_back(match);
      return false;
    });
    return found;
  }
  /// In this node or above it.
  template <class T>
  Handle<T> GetAbove() const {
    for (const Node* node = this; node; node = node->_parent) {
      if (auto match = node->FindHere<T>(); match || match.IsDestroyed()) return match;
    }
    return {};
  }

  /// On an active node, the component is awake when the call returns.
  template <class T>
  Handle<T> Add() {
    [[maybe_unused]] static const bool canBeCopied = (TypeRegistry::Shared().AddUnnamed<T>(), true);
    auto component = New<T>();
    Attach(component);
    return component;
  }
  void Attach(Ref<Component> component);
  template <class T>
  Handle<T> Ensure() {
    auto match = FindHere<T>();
    return match || match.IsDestroyed() ? match : Add<T>();
  }
  const std::vector<Ref<Component>>& Components() const { return _components; }

  // ---- Layer and tag
  int32_t Layer() const { return _layer; }
  void SetLayer(int32_t layer, bool alsoBelow = false);
  void SetLayer(std::string_view name, bool alsoBelow = false);
  const std::string& Tag() const { return *_tag; }
  bool HasTag(std::string_view tag) const { return *_tag == tag; }
  void SetTag(std::string_view tag);

  // ---- Place
  Vec3 LocalPosition() const { return _position; }
  Quat LocalRotation() const { return _rotation; }
  Vec3 LocalAngles() const { return EulerAngles(_rotation); }
  Vec3 LocalScale() const { return _scale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalAngles(Vec3 degrees) { SetLocalRotation(Euler(degrees)); }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }

  Vec3 Position() const { return Vec3(LocalToWorld()[3]); }
  Quat Rotation() const;
  /// Exact where no turned node above is scaled unevenly.
  Vec3 WorldScale() const;
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  Vec3 Forward() const { return Rotate(Rotation(), ::Forward); }
  /// Turns the node so that it looks along this direction; a zero vector changes nothing.
  void SetForward(Vec3 direction, Vec3 up = Up);
  void LookAt(Vec3 point, Vec3 up = Up) { SetForward(point - Position(), up); }

  const Mat4& LocalToWorld() const;
  Vec3 ToWorld(Vec3 localPoint) const { return TransformPoint(LocalToWorld(), localPoint); }
  Vec3 ToLocal(Vec3 worldPoint) const;
  /// Differs from before whenever the node has moved in the world: for those who keep something derived from its place.
  uint32_t WorldStamp() const {
    LocalToWorld();
    return _worldStamp;
  }

private:
  friend class Scene;
  friend class Scenes;
  friend class Component;
  friend class NodeCopier;
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  explicit Node(std::string name);

  /// As `dynamic_cast`, which compares names all the way up. Where an object's `T` lies, if it has one, depends on its
  /// class alone, and most look-ups ask the same few classes again.
  template <class T>
  static T* Cast(Component& component) {
    struct Known {
      const std::type_info* Class;
      std::optional<std::ptrdiff_t> Offset;
    };
    static std::array<Known, 64> known{};

    const std::type_info* type = &typeid(component);
    auto* start = reinterpret_cast<char*>(&component);
    Known& last = known[reinterpret_cast<uintptr_t>(type) / alignof(std::type_info) % known.size()];
    if (last.Class != type) {
      auto* match = reinterpret_cast<char*>(dynamic_cast<T*>(&component));
      last = {type, match ? std::optional(match - start) : std::nullopt};
    }
    return last.Offset ? reinterpret_cast<T*>(start + *last.Offset) : nullptr;
  }
  template <class T>
  Handle<T> FindHere() const {
    for (auto& component : _components) {
      if (T* match = Cast<T>(*component)) return {match, *component};
    }
    return {};
  }
  template <class Visit>
  bool VisitBelow(bool alsoInactive, const Visit& visit) const {
    if (visit(*this)) return true;
    for (auto& child : _children) {
      if ((alsoInactive || child->_selfActive) && child->VisitBelow(alsoInactive, visit)) return true;
    }
    return false;
  }

  void Link(Node* parent);
  void Unlink();
  void RefreshActivity();
  void MarkActivity();
  void CallActivityHooks();
  void CallDestroyHooks();
  void MarkAllDestroyed();
  void MarkMoved();
  Component** PlaceOfWatcher(const Component* watcher);
  void TellWatchers(NodeChange change, bool alsoBelow = false);

  std::string _name;
  std::vector<Ref<Component>> _components;
  std::vector<Ref<Node>> _children;
  Scene* _scene = nullptr;  // of the invisible node at the top of each scene
  const std::string* _tag;
  int32_t _layer = 0;
  bool _selfActive = true, _destroyed = false;
  bool _awaitsHooks = false;  // its components have yet to hear that its activity changed

  // What a move needs stands together, in two lines of the processor's cache: it outgrows that in a crowd.
  Node* _parent = nullptr;
  Component* _watchers = nullptr;  // the first one
  Vec3 _position{0}, _scale{1};
  Quat _rotation{1, 0, 0, 0};
  mutable Mat4 _world{1};
  mutable uint32_t _worldStamp = 0;
  bool _active = false;
  mutable bool _worldIsOld = true;
  mutable bool _isFollowed = false;  // a matrix below was made from its own
};

template <class T>
Handle<T> Component::Get() const {
  return GetNode().Get<T>();
}

#pragma once
#include <string>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/scene/Node.h"

/// A set of nodes that come and go together.
class Scene : public Object {
public:
  explicit Scene(std::string name);

  const std::string& Name() const { return _name; }
  /// The nodes without a parent, in their order.
  const std::vector<Ref<Node>>& Roots() const { return _top->Children(); }
  /// The invisible node above them.
  Node& Top() const { return *_top; }

private:
  std::string _name;
  Ref<Node> _top;
};

/// All scenes that are loaded beside each other, and the life of their nodes within a frame. There is one for each
/// frame loop; its functions speak of the present one.
class Scenes {
public:
  explicit Scenes(FrameLoop& loop);
  ~Scenes();  ///< Destroys all scenes, the latest first.
  Scenes(const Scenes&) = delete;

  /// Whether there are any: most functions throw without.
  static bool Exist();

  /// A new, empty scene behind the others. The first one becomes the active one.
  static Ref<Scene> Create(std::string name);
  /// Reads it from "Scene/NAME.xml"; null, with a report, where there is none. Awaiting takes a frame at least.
  static Task<Ref<Scene>> LoadAsync(std::string name);
  /// Destroys its nodes: all their hooks have run when the task ends.
  static Task<> UnloadAsync(Ref<Scene> scene);

  /// Where new nodes without a parent land.
  static Ref<Scene> Active();
  static void SetActive(Ref<Scene> scene);
  /// In the order in which they were loaded.
  static const std::vector<Ref<Scene>>& All();
  /// Holds the nodes that outlive their scene. It isn't among `All`.
  static Ref<Scene> Permanent();

  /// The first active component of this class or interface, in all scenes.
  template <class T>
  static Handle<T> FindFirst() {
    for (Node* top : Tops()) {
      if (auto found = top->GetBelow<T>()) return found;
    }
    return {};
  }
  template <class T>
  static std::vector<Handle<T>> FindAll() {
    std::vector<Handle<T>> all;
    for (Node* top : Tops()) {
      for (auto& found : top->GetAllBelow<T>()) all.push_back(found);
    }
    return all;
  }
  /// By exact name, active or not.
  static Handle<Node> Find(std::string_view name);

  /// Tells all active components that the app pauses or goes on, unless they know.
  static void Pause(bool paused);
  /// After all components have heard of a pause: the app may never run again.
  static Observable<>& OnPaused();
  /// Tells them that it ends.
  static void Quit();

private:
  friend class Node;
  friend class Component;
  using Components = std::vector<Ref<Component>>;

  static Scenes& Current();
  static std::vector<Node*> Tops();
  static void CallHooksOf(Component& component);
  static void FreeLater(Ref<Object> object);

  void Start();
  void CallHook(Components& components, Component::Hook hook, void (Component::*call)());
  void List(Components& components, Component::Hook hook, Component& component);

  std::vector<Ref<Scene>> _scenes;
  Ref<Scene> _active, _permanent;
  Components _starting, _fixedUpdate, _update, _lateUpdate;
  bool _isPaused = false;
  std::vector<Ref<Object>> _destroyed;  // since the end of the last frame
};

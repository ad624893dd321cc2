#include "engine/scene/Scenes.h"

#include <unordered_set>

#include "engine/core/Waits.h"
#include "engine/scene/FetchNext.h"
#include "engine/scene/Prefab.h"

namespace {
Subject<> pauseIsTold;
Scenes* current = nullptr;
std::unordered_set<std::string> reported;  // errors of the hooks that run in each frame

/// A hook that fails in every frame, on hundreds of nodes perhaps, would drown the log: each error counts once for a
/// class.
void ReportOnce(const Component& component, const std::exception_ptr& error) {
  if (reported.size() > 1000) reported.clear();
  if (reported.insert(typeid(component).name() + std::string(" ") + ErrorText(error)).second) ReportError(error);
}
}  // namespace

Scene::Scene(std::string name) : _name(std::move(name)), _top(Node::Make(_name)) {
  _top->_scene = this;
  _top->_active = true;
}

Scenes::Scenes(FrameLoop& loop) {
  if (current) throw std::logic_error("there are scenes already");
  current = this;
  reported.clear();
  _permanent = New<Scene>("Permanent");
  loop.Do(Phase::FixedUpdate, [this] { CallHook(_fixedUpdate, Component::HookFixedUpdate, &Component::FixedUpdate); });
  loop.Do(Phase::Start, [this] { Start(); });
  loop.Do(Phase::Update, [this] { CallHook(_update, Component::HookUpdate, &Component::Update); });
  // A follower that came with this frame's updates must be in its place before it is drawn.
  loop.Do(Phase::LateUpdate, [this] { Start(); });
  loop.Do(Phase::LateUpdate, [this] { CallHook(_lateUpdate, Component::HookLateUpdate, &Component::LateUpdate); });
  loop.Do(Phase::Cleanup, [this] { auto gone = std::exchange(_destroyed, {}); });
}

Scenes::~Scenes() {
  while (!_scenes.empty()) {
    _scenes.back()->Top().Destroy();
    _scenes.pop_back();
  }
  _permanent->Top().Destroy();
  while (!_destroyed.empty()) auto gone = std::exchange(_destroyed, {});
  current = nullptr;
}

Scenes& Scenes::Current() {
  if (!current) throw std::logic_error("there are no scenes");
  return *current;
}

bool Scenes::Exist() { return current; }

Ref<Scene> Scenes::Create(std::string name) {
  auto scene = New<Scene>(std::move(name));
  Current()._scenes.push_back(scene);
  if (!Current()._active) Current()._active = scene;
  return scene;
}

Task<Ref<Scene>> Scenes::LoadAsync(std::string name) {
  co_await NextFrame();
  auto prefab = Prefab::Load("Scene/" + name);
  if (!prefab) co_return nullptr;
  auto scene = Create(name);
  // The top element only holds the scene's nodes together.
  Ref<Node> copy = prefab->Copy();
  // All are there before the first one awakes and looks for the others.
  scene->Top().SetActive(false);
  while (!copy->Children().empty()) copy->Children().front()->SetParent(&scene->Top(), false);
  scene->Top().SetActive(true);
  co_return scene;
}

Task<> Scenes::UnloadAsync(Ref<Scene> scene) {
  Scenes& scenes = Current();
  std::erase(scenes._scenes, scene);
  if (scenes._active == scene) scenes._active = scenes._scenes.empty() ? nullptr : scenes._scenes.back();
  scene->Top().Destroy();
  co_await NextFrame();
}

Ref<Scene> Scenes::Active() {
  if (!Current()._active) Create("Main");
  return Current()._active;
}

void Scenes::SetActive(Ref<Scene> scene) { Current()._active = scene; }
const std::vector<Ref<Scene>>& Scenes::All() { return Current()._scenes; }
Ref<Scene> Scenes::Permanent() { return Current()._permanent; }

std::vector<Node*> Scenes::Tops() {
  std::vector<Node*> tops;
  for (auto& scene : All()) tops.push_back(&scene->Top());
  tops.push_back(&Permanent()->Top());
  return tops;
}

Handle<Node> Scenes::Find(std::string_view name) {
  for (Node* top : Tops()) {
    if (auto found = top->Find(name)) return found;
  }
  return {};
}

void Scenes::Pause(bool paused) {
  if (paused == std::exchange(Current()._isPaused, paused)) return;  // a window is "restored" from full size, too
  for (auto& component : FindAll<Component>()) {
    if (component && component->IsActive()) Guard([&] { component->OnPause(paused); });
  }
  if (paused) pauseIsTold.Send();
}

Observable<>& Scenes::OnPaused() { return pauseIsTold; }

void Scenes::Quit() {
  for (auto& component : FindAll<Component>()) {
    if (component && component->IsActive()) Guard([&] { component->OnQuit(); });
  }
}

void Scenes::FreeLater(Ref<Object> object) {
  if (current) current->_destroyed.push_back(std::move(object));
}

// ---- Hooks of a frame

void Scenes::CallHooksOf(Component& component) {
  Scenes& scenes = Current();
  if (!component._started) scenes._starting.push_back(Ref(&component));
  scenes.List(scenes._fixedUpdate, Component::HookFixedUpdate, component);
  scenes.List(scenes._update, Component::HookUpdate, component);
  scenes.List(scenes._lateUpdate, Component::HookLateUpdate, component);
}

void Scenes::List(Components& components, Component::Hook hook, Component& component) {
  if (!(component._hooks & hook) || (component._listed & hook)) return;
  component._listed |= hook;
  components.push_back(Ref(&component));
}

void Scenes::Start() {
  // Hooks may activate further components, which start in the same frame.
  for (size_t i = 0; i < _starting.size(); ++i) {
    Ref<Component> component = _starting[i];
    if (!component->_active || component->_started) continue;
    component->_started = true;
    Guard([&] { component->Start(); });
  }
  _starting.clear();
}

void Scenes::CallHook(Components& components, Component::Hook hook, void (Component::*call)()) {
  if (hook == Component::HookLateUpdate) {
    // Nearly all have the order 0 and stay as they are; the few others go before and behind them.
    Components ordered;
    std::erase_if(components, [&](auto& component) {
      if (component->LateOrder() != 0) ordered.push_back(component);
      return !ordered.empty() && ordered.back() == component;
    });
    auto order = [](auto& component) { return component->LateOrder(); };
    std::ranges::stable_sort(ordered, {}, order);
    auto later = std::ranges::upper_bound(ordered, 0, {}, order);
    components.insert(components.begin(), ordered.begin(), later);
    components.insert(components.end(), later, ordered.end());
  }
  size_t count = components.size();  // what comes now waits for its first-frame hook
  for (size_t i = 0; i < count; ++i) {
    FetchNext(components, i);
    Component& component = *components[i];
    if (!component._active || !component._started) continue;
    try {
      (component.*call)();
    } catch (...) {
      ReportOnce(component, std::current_exception());
    }
  }
  std::erase_if(components, [=](auto& component) {
    if (component->_active && (component->_hooks & hook)) return false;
    component->_listed &= ~hook;
    return true;
  });
}

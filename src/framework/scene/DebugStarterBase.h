#pragma once
#include "engine/scene/Scenes.h"
#include "framework/scene/SceneManager.h"

/// Lets a scene be started by itself, without those before it: stands in the scene of the presenter `T` and does what
/// the caller of the switch would do. Reached by a switch, the scene doesn't need it.
template <class T>
class DebugStarterBase : public Component {
protected:
  /// Makes ready what the scenes before would have left.
  virtual Task<> AwakeAsync() { co_return; }
  /// In place of the caller's initializer.
  virtual Task<> InitializeAsync(Handle<T> presenter) { co_return; }

  void Awake() override { _isAlone = !SceneManager::_current && !SceneManager::_isLoading; }
  /// Not before: the presenter may stand behind this component in the scene.
  void Start() override {
    if (_isAlone) StartSceneAsync().Forget();
  }

private:
  bool _isAlone = false;

  Task<> StartSceneAsync() {
    co_await AwakeAsync();
    auto entry = SceneManager::MakeEntry<T>(
        SceneManager::ToSceneName(TypeName<T>()), SceneManager::Source::Presenter,
        [self = Ref(this)](Handle<T> presenter) { return self->InitializeAsync(presenter); });
    Handle<ISceneBase> presenter = Scenes::FindFirst<T>();
    co_await SceneManager::ShowAsync(entry, presenter);
    SceneManager::_current = presenter;
    co_await presenter->FinishOpenAsync();
    SceneManager::_stack.push_back(entry);
  }
};

#pragma once
#include <functional>
#include <string>
#include <typeindex>

#include "framework/assets/IAssetLoader.h"
#include "framework/scene/SceneBase.h"

/// Switches from one scene to the next and finds the way back:
///
///   co_await SceneManager::LoadSceneAsync<ScItemPresenter>([](auto presenter) { return presenter->SetTabAsync(2); });
///   co_await SceneManager::BackAsync();
///
/// Old and new scene are loaded side by side until the new one is open. One switch runs at a time, others wait for it;
/// input is blocked meanwhile. A switch that fails leaves the old scene as it was, and its caller gets the error.
class SceneManager {
public:
  /// Hands parameters to the new scene; runs again when somebody returns to it.
  template <class T>
  using Initializer = std::function<Task<>(Handle<T> presenter)>;

  /// Finds scenes that weren't delivered with the app.
  static void SetAssetLoader(Ref<IAssetLoader> loader) { _assetLoader = std::move(loader); }

  /// To the scene of this presenter: that of `ScTitlePresenter` is "ScTitle".
  template <class T>
  static Task<> LoadSceneAsync(Initializer<T> initializer = {}) {
    return SwitchAsync(MakeEntry<T>(ToSceneName(TypeName<T>()), Source::Presenter, std::move(initializer)));
  }
  /// To a scene by its file, delivered with the app or in a content bundle. Where no presenter stands on its top nodes,
  /// the prefab "BattleSceneCore" brings one.
  template <class T>
  static Task<> LoadSceneAsync(std::string sceneFile, Initializer<T> initializer = {}) {
    return SwitchAsync(MakeEntry<T>(std::move(sceneFile), Source::File, std::move(initializer)));
  }
  /// The same for a scene that lies in a content bundle, which is fetched and opened first. The scene's path may have
  /// more before or behind `sceneFile`.
  template <class T>
  static Task<> LoadSceneByContentBundleAsync(std::string sceneFile, Initializer<T> initializer = {}) {
    return SwitchAsync(MakeEntry<T>(std::move(sceneFile), Source::Bundle, std::move(initializer)));
  }

  static bool CanBack() { return _stack.size() > 1; }
  /// To the scene before this one, which is loaded anew. Throws, and nothing changes, where there is none.
  static Task<> BackAsync() { return ReturnAsync({}); }
  /// To the latest scene of this presenter before the present one.
  template <class T>
  static Task<> BackToAsync() {
    return ReturnAsync(typeid(T));
  }

  /// Null before the first switch.
  static Handle<ISceneBase> CurrentScene() { return _current; }
  /// Forgets the present scene and the way back, as at the start of the app.
  static void Reset();

private:
  template <class T>
  friend class DebugStarterBase;

  /// How a switch names its scene.
  enum class Source { Presenter, File, Bundle };

  /// All that it takes to show a scene, again too.
  struct Entry : Object {
    explicit Entry(std::type_index type) : Type(type) {}
    std::type_index Type;
    std::string Scene;
    Source From = Source::Presenter;
    std::function<Handle<ISceneBase>(const Node&)> PresenterOf;
    std::function<Task<>(Handle<ISceneBase>)> Initialize;  // none where the caller has nothing to add
  };

  template <class T>
  static Ref<Entry> MakeEntry(std::string scene, Source from, Initializer<T> initializer) {
    auto entry = New<Entry>(typeid(T));
    entry->Scene = std::move(scene);
    entry->From = from;
    entry->PresenterOf = [](const Node& node) { return Handle<ISceneBase>(node.Get<T>()); };
    if (initializer) {
      entry->Initialize = [initializer](Handle<ISceneBase> presenter) {
        return initializer(Handle<T>(dynamic_cast<T*>(presenter.get())));
      };
    }
    return entry;
  }

  static std::string ToSceneName(std::string_view presenter);
  static Task<> WaitForTurn();
  static Task<> SwitchAsync(Ref<Entry> entry);
  static Task<> ReturnAsync(std::optional<std::type_index> type);
  static Task<> RunAsync(Ref<Entry> entry);
  static Task<Ref<Scene>> LoadFileAsync(Ref<Entry> entry);
  static Task<Handle<ISceneBase>> FindPresenterAsync(Ref<Entry> entry, Ref<Scene> scene);
  static Task<> ShowAsync(Ref<Entry> entry, Handle<ISceneBase> presenter);

  static inline Handle<ISceneBase> _current;
  static inline std::vector<Ref<Entry>> _stack;  // the way back, the present scene last
  static inline Ref<IAssetLoader> _assetLoader;
  static inline bool _isLoading = false;
};

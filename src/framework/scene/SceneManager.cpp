#include "framework/scene/SceneManager.h"

#include "engine/core/Waits.h"
#include "engine/data/ContentBundle.h"
#include "engine/data/DataError.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/config/Config.h"
#include "framework/input/InputBlockController.h"
#include "framework/popup/ScreenSnapshot.h"
#include "framework/util/FlagScope.h"

namespace {
constexpr std::string_view sceneFolder = "Scene/";

/// The presenter of the app's first scene may have moved to the nodes that stay.
Task<> Unload(Ref<Scene> scene) {
  if (scene && scene != Scenes::Permanent()) co_await Scenes::UnloadAsync(scene);
}

/// The scene of exactly this name, in whatever folder; else the first whose path holds it.
std::string SceneIn(const ContentBundle& bundle, const std::string& name) {
  std::string first;
  for (auto& [path, content] : bundle.GetFiles()) {
    if (!path.starts_with(sceneFolder)) continue;
    std::string scene = path.substr(sceneFolder.size(), path.rfind('.') - sceneFolder.size());
    if (("/" + scene).ends_with("/" + name)) return scene;
    if (first.empty() && scene.contains(name)) first = scene;
  }
  return first.empty() ? name : first;
}

/// A notice may stay open over a switch, and would go on showing the scene from which it comes.
void RenewPictureBehindWindows() {
  const auto picture = Scenes::Permanent()->Top().GetBelow<ScreenSnapshot>();
  if (picture && picture->Alpha() > 0) picture->Capture();
}
}  // namespace

void SceneManager::Reset() {
  _current = nullptr;
  _stack.clear();
}

std::string SceneManager::ToSceneName(std::string_view presenter) {
  std::string name(presenter);
  for (auto& word : Config::Instance()->ToSceneNameRemoveWords) {
    for (size_t at; !word.empty() && (at = name.find(word)) != std::string::npos;) name.erase(at, word.size());
  }
  return name;
}

/// Whoever has waited longest goes on first, and keeps the others waiting.
Task<> SceneManager::WaitForTurn() {
  InputBlock block;
  if (_isLoading) co_await Until([] { return !_isLoading; });
}

Task<> SceneManager::SwitchAsync(Ref<Entry> entry) {
  co_await WaitForTurn();
  const InputBlock block;
  const FlagScope loading(_isLoading);
  if (!_current) _current = Scenes::FindFirst<ISceneBase>();  // nobody switched to the first scene
  const Handle<ISceneBase> before = _current;
  std::exception_ptr error;
  try {
    co_await RunAsync(entry);
  } catch (...) {
    error = std::current_exception();
  }
  if (_current != before) {  // it shows, also where its last step failed
    // Only the latest scene of each presenter: a game that goes from battle to battle for weeks would otherwise keep
    // what each of them was handed.
    std::erase_if(_stack, [&](auto& earlier) { return earlier->Type == entry->Type; });
    _stack.push_back(entry);
  }
  if (error) std::rethrow_exception(error);
}

Task<> SceneManager::ReturnAsync(std::optional<std::type_index> type) {
  co_await WaitForTurn();
  size_t depth = _stack.size() < 2 ? 0 : _stack.size() - 1;
  while (type && depth > 0 && _stack[depth - 1]->Type != *type) --depth;
  if (depth == 0) throw std::logic_error("there is no such scene to go back to");

  const InputBlock block;
  const FlagScope loading(_isLoading);
  const std::vector<Ref<Entry>> wayBefore = _stack;
  const Handle<ISceneBase> before = _current;
  _stack.resize(depth);  // the scene that opens sees the way back from itself
  std::exception_ptr error;
  try {
    co_await RunAsync(_stack.back());
  } catch (...) {
    error = std::current_exception();
  }
  if (_current == before) _stack = wayBefore;
  if (error) std::rethrow_exception(error);
}

Task<> SceneManager::RunAsync(Ref<Entry> entry) {
  if (_current) co_await _current->SceneOutStartAsync();
  const Ref<Scene> before = Scenes::All().empty() ? nullptr : Scenes::Active();
  const Ref<Scene> scene = co_await LoadFileAsync(entry);
  Scenes::SetActive(scene);  // what the new presenter makes belongs to its scene

  Handle<ISceneBase> presenter;
  std::exception_ptr error;
  try {
    presenter = co_await FindPresenterAsync(entry, scene);
    co_await ShowAsync(entry, presenter);
  } catch (...) {
    error = std::current_exception();
  }
  if (error) {
    if (_current) {
      Scenes::SetActive(before);
      co_await Unload(scene);
    }
    std::rethrow_exception(error);
  }

  if (_current) co_await Unload(Ref(_current->GetNode().GetScene()));
  _current = presenter;
  co_await presenter->FinishOpenAsync();
  RenewPictureBehindWindows();
}

Task<Ref<Scene>> SceneManager::LoadFileAsync(Ref<Entry> entry) {
  // Stages are asked for with the folder of scenes before their name.
  const std::string name = entry->Scene.substr(entry->Scene.starts_with(sceneFolder) ? sceneFolder.size() : 0);
  Ref<ContentBundle> bundle;
  if (entry->From == Source::Bundle) {
    if (!_assetLoader) throw std::logic_error("there is no loader for the scene " + name);
    bundle = co_await _assetLoader->LoadAsync<ContentBundle>(entry->Scene);
  } else if (!Prefab::Exists("Scene/" + name) && _assetLoader) {
    bundle = co_await _assetLoader->LoadAsync<ContentBundle>("Scene/" + name);
  }
  auto scene = co_await Scenes::LoadAsync(bundle ? SceneIn(*bundle, name) : name);
  if (!scene) throw DataError("there is no scene " + name);
  co_return scene;
}

Task<Handle<ISceneBase>> SceneManager::FindPresenterAsync(Ref<Entry> entry, Ref<Scene> scene) {
  for (auto& root : scene->Roots()) {
    if (auto presenter = entry->PresenterOf(*root)) co_return presenter;
  }
  if (entry->From != Source::Presenter && _assetLoader) {
    auto core = co_await _assetLoader->LoadAsync<Prefab>("BattleSceneCore");
    auto roots = scene->Roots();
    auto root = std::ranges::find_if(roots, [](auto& node) { return node->IsSelfActive(); });
    if (core && root != roots.end()) {
      Handle<Node> copy = core->CopyTo(**root);
      copy->SetPosition(Vec3(0));
      if (auto presenter = entry->PresenterOf(*copy)) co_return presenter;
    }
  }
  throw DataError("the scene " + entry->Scene + " has no presenter of the right kind on its top nodes");
}

Task<> SceneManager::ShowAsync(Ref<Entry> entry, Handle<ISceneBase> presenter) {
  co_await presenter->InitializeAsync();
  if (entry->Initialize) co_await entry->Initialize(presenter);
  std::vector<Task<>> steps{presenter->OpenAsync()};
  if (_current) steps.push_back(_current->CloseAsync());
  co_await WhenAll(std::move(steps));
  presenter->SetIsInitialized(true);
}

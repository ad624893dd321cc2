/*
 * Fetches templates through the app's loader; a behaviour on the root empties the cache on
 * destruction, unless the cache went first.
 */
#include "battle/root/BattlePrefabCache.h"

#include "base/App.h"
#include "base/scene/PlainBehaviour.h"
#include "framework/assets/IAssetLoader.h"

BattlePrefabCache::BattlePrefabCache(Node& root) {
  root.Add<PlainBehaviour>()->DestroyedAction = [self = Handle(this)] {
    if (self) self->ClearAll();
  };
}

Task<Ref<Prefab>> BattlePrefabCache::LoadAsync(std::string path) {
  return App::Loader()->LoadAsync<Prefab>(std::move(path));
}

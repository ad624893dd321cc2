/*
 * Waits for each loader before asking the next, so their order decides which asset wins.
 */
#include "framework/assets/MultiAssetLoader.h"

Task<Ref<Object>> MultiAssetLoader::FindAsync(std::string path, const AssetKind* kind) {
  for (auto& loader : _loaders) {
    if (auto asset = co_await loader->FindAsync(path, kind)) co_return asset;
  }
  co_return nullptr;
}

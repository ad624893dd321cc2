#pragma once
#include "framework/assets/ContentBundleCache.h"
#include "framework/assets/ContentBundleManager.h"
#include "framework/assets/IAssetLoader.h"

/// Loads from content bundles. The bundle that holds the asset, and those that it needs, are fetched and opened at the
/// first use. Asked for a `ContentBundle` it gives the one that holds the asset of this path.
class ContentBundleAssetLoader : public IAssetLoader {
public:
  ContentBundleAssetLoader(Ref<ContentBundleManager> manager, Ref<ContentBundleCache> cache)
      : _manager(std::move(manager)), _cache(std::move(cache)) {}

  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override;
  const Ref<ContentBundleCache>& Cache() const { return _cache; }

private:
  Ref<ContentBundleManager> _manager;
  Ref<ContentBundleCache> _cache;
};

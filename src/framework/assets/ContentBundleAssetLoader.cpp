/*
 * Finds the bundle that holds an asset, fetches and opens it after the bundles it needs, then
 * loads the asset's file by its kind. The manager knows places and downloads; the cache keeps the
 * bundles open.
 */
#include "framework/assets/ContentBundleAssetLoader.h"

#include "engine/data/ContentBundle.h"

Task<Ref<Object>> ContentBundleAssetLoader::FindAsync(std::string path, const AssetKind* kind) {
  if (!co_await _manager->GetContentBundleListAsync()) co_return nullptr;
  const auto place = _manager->GetIncludedContentBundle(kind->Folder + path);
  if (!place) co_return nullptr;

  // What can't be fetched now may be there from another time.
  for (auto& needed : place->Dependencies) (void)co_await _manager->DownloadAsync(needed);
  std::vector<Task<Ref<ContentBundle>>> opening;
  for (auto& needed : place->Dependencies) opening.push_back(_cache->GetOrLoadAsync(needed));
  (void)co_await WhenAll(std::move(opening));

  (void)co_await _manager->DownloadAsync(place->Bundle);
  auto bundle = co_await _cache->GetOrLoadAsync(place->Bundle);
  // A request for the bundle itself ends here, since its kind has no loader.
  if (kind == &AssetKind::Of<ContentBundle>()) co_return bundle;
  if (!bundle || !bundle->GetFiles().Contains(place->Asset)) co_return nullptr;
  co_return co_await kind->LoadFileAsync(place->Asset);
}

/*
 * Opens a bundle from the configured folder when the cache lacks its name, and closes it when the
 * cache is cleared.
 */
#include "framework/assets/ContentBundleCache.h"

#include "engine/data/Content.h"
#include "engine/data/ContentBundle.h"
#include "framework/config/Config.h"

Task<Ref<ContentBundle>> ContentBundleCache::LoadAsync(std::string name) {
  if (!Content::IsInside(name)) co_return nullptr;  // names of dependencies come from the server
  co_return ContentBundle::Open(Config::Instance()->ContentBundlesFullPath() + name);
}

void ContentBundleCache::OnClear(Ref<ContentBundle>& bundle) {
  if (bundle) bundle->Close();
}

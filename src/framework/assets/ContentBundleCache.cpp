#include "framework/assets/ContentBundleCache.h"

#include "engine/data/ContentBundle.h"
#include "framework/config/Config.h"

Task<Ref<ContentBundle>> ContentBundleCache::LoadAsync(std::string name) {
  co_return ContentBundle::Open(Config::Instance()->ContentBundlesFullPath() + name);
}

void ContentBundleCache::OnClear(Ref<ContentBundle>& bundle) {
  if (bundle) bundle->Close();
}

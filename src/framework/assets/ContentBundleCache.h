#pragma once
#include "framework/assets/AssetCache.h"

class ContentBundle;

/// The open content bundles by name. Clearing closes them all; what was loaded from them lives on.
class ContentBundleCache : public AssetCache<Ref<ContentBundle>> {
protected:
  Task<Ref<ContentBundle>> LoadAsync(std::string name) override;
  void OnClear(Ref<ContentBundle>& bundle) override;
};

#pragma once
#include "framework/assets/Cache.h"

class ContentBundle;

/// The open content bundles by name. Clearing closes them all; what was loaded from them lives on.
class ContentBundleCache : public Cache<Ref<ContentBundle>> {
protected:
  Task<Ref<ContentBundle>> LoadAsync(std::string name) override;
  /// One that is missing may have come by the next time.
  bool IsKept(const Ref<ContentBundle>& bundle) const override { return bool(bundle); }
  void OnClear(Ref<ContentBundle>& bundle) override;
};

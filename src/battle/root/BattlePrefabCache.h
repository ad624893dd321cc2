#pragma once
#include "engine/scene/Prefab.h"
#include "framework/assets/Cache.h"

/// The templates of one battle by their paths ("Effect/fx_levelup"), each loaded once; null where there is none. It
/// empties when the root is destroyed. Pools take `&prefab->Template()`.
class BattlePrefabCache : public Cache<Ref<Prefab>> {
public:
  explicit BattlePrefabCache(Node& root);

protected:
  Task<Ref<Prefab>> LoadAsync(std::string path) override;
};

/*
 * Loads prefabs by path and keeps each success in a cache, so repeated loads share one template; a
 * failure isn't stored.
 */
#include "engine/scene/Prefab.h"

#include "engine/data/Content.h"
#include "engine/scene/PrefabReader.h"

namespace {
ContentCache<Ref<Prefab>>& Cache() {
  static ContentCache<Ref<Prefab>> cache;
  return cache;
}
}  // namespace

Ref<Prefab> Prefab::Load(const std::string& path) {
  auto& known = Cache().Entries();
  if (auto found = known.find(path); found != known.end()) return found->second;
  Ref<Node> root = PrefabReader().Read(path);
  if (!root) return nullptr;
  return known[path] = New<Prefab>(root);
}

bool Prefab::Exists(const std::string& path) { return PrefabFiles::Exists(path); }

void Prefab::ClearCache() {
  // The parsed files must go too, or the next Load would build from the old text.
  Cache().Clear();
  PrefabFiles::Clear();
}

#include "engine/scene/Prefab.h"

#include <map>

#include "engine/scene/PrefabReader.h"

namespace {
std::map<std::string, Ref<Prefab>>& Known() {
  static std::map<std::string, Ref<Prefab>> known;
  return known;
}
}  // namespace

Ref<Prefab> Prefab::Load(const std::string& path) {
  if (auto known = Known().find(path); known != Known().end()) return known->second;
  Ref<Node> root = PrefabReader().Read(path);
  if (!root) return nullptr;
  return Known()[path] = New<Prefab>(root);
}

bool Prefab::Exists(const std::string& path) { return PrefabFiles::Exists(path); }

void Prefab::ClearCache() {
  Known().clear();
  PrefabFiles::Clear();
}

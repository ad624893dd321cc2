#include "engine/animation/AnimatorController.h"

#include "engine/animation/AnimatorReader.h"
#include "engine/data/Content.h"
#include "engine/scene/PrefabFiles.h"

namespace {
ContentCache<Ref<AnimatorController>>& Controllers() {
  static ContentCache<Ref<AnimatorController>> cache;
  return cache;
}
}  // namespace

Ref<AnimatorController> AnimatorController::Load(const std::string& path) {
  auto& known = Controllers().Entries();
  if (auto found = known.find(path); found != known.end()) return found->second;
  if (!PrefabFiles::Exists(path)) return AnimatorReader().Read(path);  // reports it; a bundle may bring it yet
  known[path] = nullptr;                                               // one that takes over itself finds nothing
  return known[path] = AnimatorReader().Read(path);
}

void AnimatorController::ClearCache() { Controllers().Clear(); }

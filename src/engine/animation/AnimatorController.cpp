#include "engine/animation/AnimatorController.h"

#include <map>

#include "engine/animation/AnimatorReader.h"

namespace {
std::map<std::string, Ref<AnimatorController>>& Known() {
  static std::map<std::string, Ref<AnimatorController>> known;
  return known;
}
}  // namespace

Ref<AnimatorController> AnimatorController::Load(const std::string& path) {
  if (auto known = Known().find(path); known != Known().end()) return known->second;
  Known()[path] = nullptr;  // one that takes over itself finds nothing
  return Known()[path] = AnimatorReader().Read(path);
}

void AnimatorController::ClearCache() { Known().clear(); }

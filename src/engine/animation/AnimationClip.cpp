/*
 * Finds clips by file and name in a cache that reads a whole file on first demand, and maps
 * running time to a moment within a clip.
 */
#include "engine/animation/AnimationClip.h"

#include <cmath>

#include "engine/animation/ClipReader.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/scene/PrefabFiles.h"

namespace {
using Clips = std::vector<Ref<AnimationClip>>;

ContentCache<Clips>& Cache() {
  static ContentCache<Clips> cache;
  return cache;
}
}  // namespace

Ref<AnimationClip> AnimationClip::Load(const std::string& path) {
  size_t slash = path.rfind('/');
  std::string file = path.substr(0, slash), name = slash == std::string::npos ? "" : path.substr(slash + 1);
  auto& known = Cache().Entries();
  auto clips = known.find(file);
  // An empty result is remembered too, but read again once the file exists.
  bool hasCome = clips != known.end() && clips->second.empty() && PrefabFiles::Exists(file);  // with a bundle
  if (clips == known.end() || hasCome) clips = known.insert_or_assign(file, ClipReader::ReadFile(file)).first;
  for (auto& clip : clips->second) {
    if (clip->_name == name) return clip;
  }
  LogError(file + ".xml has no clip " + name);
  return nullptr;
}

void AnimationClip::ClearCache() { Cache().Clear(); }

float AnimationClip::MomentAt(double seconds) const {
  if (!_isLoop || _length <= 0) return float(std::clamp(seconds, 0.0, double(_length)));
  double rounds = seconds / _length;
  // Rounding down keeps negative times in range: at length 2, -0.5 seconds is -0.25 rounds, which
  // leaves 0.75 and shows 1.5.
  return float((rounds - std::floor(rounds)) * _length);
}

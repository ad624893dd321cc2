#include "engine/animation/AnimationClip.h"

#include <cmath>
#include <map>

#include "engine/animation/ClipReader.h"
#include "engine/core/Log.h"

namespace {
using Clips = std::vector<Ref<AnimationClip>>;

std::map<std::string, Clips>& Known() {
  static std::map<std::string, Clips> known;
  return known;
}
}  // namespace

Ref<AnimationClip> AnimationClip::Load(const std::string& path) {
  size_t slash = path.rfind('/');
  std::string file = path.substr(0, slash), name = slash == std::string::npos ? "" : path.substr(slash + 1);
  auto known = Known().find(file);
  if (known == Known().end()) known = Known().emplace(file, ClipReader::ReadFile(file)).first;
  for (auto& clip : known->second) {
    if (clip->_name == name) return clip;
  }
  LogError(file + ".xml has no clip " + name);
  return nullptr;
}

void AnimationClip::ClearCache() { Known().clear(); }

float AnimationClip::MomentAt(double seconds) const {
  if (!_isLoop || _length <= 0) return float(std::clamp(seconds, 0.0, double(_length)));
  double rounds = seconds / _length;
  return float((rounds - std::floor(rounds)) * _length);
}

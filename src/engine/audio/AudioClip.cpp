/*
 * Finds sounds by path and shares them. A static map leads from a name to a raw pointer, which
 * keeps no clip alive; the destructor takes the entry out again, so a pointer found there belongs
 * to a clip that still exists.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"

namespace {
/// The clips that somebody holds.
std::unordered_map<std::string, AudioClip*>& Known() {
  static std::unordered_map<std::string, AudioClip*> known;
  return known;
}
}  // namespace

Ref<AudioClip> AudioClip::Load(const std::string& path) {
  if (auto known = Known().find(path); known != Known().end()) return Ref<AudioClip>(known->second);
  for (const char* ending : {".ogg", ".wav"}) {
    if (auto content = Content::Read(path + ending)) return Read(path, std::move(*content));
  }
  return nullptr;
}

Ref<AudioClip> AudioClip::Read(const std::string& name, std::string content) {
  auto clip = New<AudioClip>(name);
  if (Audio::Current()) {
    clip->_sound = SoundFile::Read(std::move(content));
    if (!clip->_sound) return LogError(name + ": this is no sound that can be read"), nullptr;
  }
  Known()[name] = clip.get();
  return clip;
}

AudioClip::~AudioClip() {
  // Another Read of the same name may have replaced the entry, which must then stay.
  if (auto known = Known().find(_name); known != Known().end() && known->second == this) Known().erase(known);
}

#include "engine/audio/AudioClip.h"

#include <SDL_mixer.h>

#include "engine/audio/Audio.h"
#include "engine/data/Content.h"

namespace {
/// The clips that somebody holds.
std::unordered_map<std::string, AudioClip*>& Known() {
  static std::unordered_map<std::string, AudioClip*> known;
  return known;
}
}  // namespace

Task<Ref<AudioClip>> AudioClip::LoadAsync(std::string path) {
  if (Known().contains(path)) return DecodeAsync(std::move(path), "");
  for (const char* ending : {".ogg", ".wav"}) {
    if (auto content = Content::Read(path + ending)) {
      return DecodeAsync(std::move(path), std::move(*content));
    }
  }
  Completion<Ref<AudioClip>> none;
  none.Set(nullptr);
  return none.Wait();
}

Task<Ref<AudioClip>> AudioClip::DecodeAsync(std::string name, std::string content) {
  Ref<AudioClip> clip;
  if (auto known = Known().find(name); known != Known().end()) {
    clip = Ref<AudioClip>(known->second);
  } else {
    clip = New<AudioClip>(name);
    Known()[name] = clip.get();
    if (auto* audio = Audio::Current()) {
      audio->Decode(clip, std::move(content));
    } else {
      clip->_decoded.Set(true);
    }
  }
  co_return co_await clip->_decoded ? clip : nullptr;
}

AudioClip::~AudioClip() {
  Known().erase(_name);
  std::ranges::for_each(_samples, Mix_FreeChunk);
}

/*
 * Plays clips through audio sources that it adds to its own node, one for sounds that play once
 * and a short list for loops. Initialize makes the first source of each kind, and PlayLoop adds
 * more when all are busy. The handles in the list are checked before use, since a source can be
 * destroyed from outside.
 */
#include "framework/sound/SoundPlayer.h"

namespace {
constexpr size_t mostLoops = 4;
}

void SoundPlayer::Initialize() {
  // A repeated call must not add a second set of sources.
  if (_sourceOneShot) return;
  _sourceOneShot = GetNode().Add<AudioSource>();
  _sourceOneShot->SetVolume(_volume);
  AddLoopSource();
}

Handle<AudioSource> SoundPlayer::AddLoopSource() {
  auto source = GetNode().Add<AudioSource>();
  source->SetLooping(true);
  source->SetVolume(_volume);
  _loopSourceList.push_back(source);
  return source;
}

void SoundPlayer::SetVolume(float value) {
  _volume = std::clamp(value, 0.0f, 1.0f);
  if (_sourceOneShot) _sourceOneShot->SetVolume(_volume);
  for (auto& source : _loopSourceList) {
    if (source) source->SetVolume(_volume);
  }
}

bool SoundPlayer::IsPlay() const {
  return std::ranges::any_of(_loopSourceList, [](auto& source) { return source && source->IsPlaying(); });
}

void SoundPlayer::PlayOneShot(Ref<AudioClip> clip, float volumeScale) {
  if (_sourceOneShot) _sourceOneShot->PlayOneShot(std::move(clip), volumeScale);
}

void SoundPlayer::PlayLoop(Ref<AudioClip> clip, float volumeScale) {
  // Dead handles go first, so that the search, the count and the front below meet live sources.
  std::erase_if(_loopSourceList, [](auto& source) { return !source; });
  auto idle = std::ranges::find_if(_loopSourceList, [](auto& source) { return !source->IsPlaying(); });
  Handle<AudioSource> source;
  if (idle != _loopSourceList.end()) {
    source = *idle;
  } else {
    if (_loopSourceList.size() >= mostLoops) {
      _loopSourceList.front()->Destroy();
      _loopSourceList.erase(_loopSourceList.begin());
    }
    source = AddLoopSource();
  }
  // Set at each start, because a reused source still has the level of its last loop. A volume of
  // 0.5 with a scale of 0.4 gives 0.2.
  source->SetVolume(_volume * volumeScale);
  source->SetClip(std::move(clip));
  source->Play();
}

void SoundPlayer::Stop() {
  if (_sourceOneShot) _sourceOneShot->Stop();
  StopLoop();
}

void SoundPlayer::StopLoop() {
  for (auto& source : _loopSourceList) {
    if (source) source->Stop();
  }
}

void SoundPlayer::Stop(Ref<AudioClip> clip) {
  for (auto& source : _loopSourceList) {
    if (source && source->Clip() == clip) source->Stop();
  }
}

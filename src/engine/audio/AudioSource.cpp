/*
 * Hands what a source is asked to play to the current Audio, and does without where there is none.
 * Its own clip can be ended apart from its one-shots.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Audio.h"

void AudioSource::SetClip(Ref<AudioClip> clip) {
  if (clip == _clip) return;
  StopClip();
  _clip = std::move(clip);
}

void AudioSource::SetVolume(float volume) {
  _volume = std::clamp(volume, 0.0f, 1.0f);
  if (auto* audio = Audio::Current()) audio->RenewVolume(*this);
}

void AudioSource::Play() {
  CatchUp();
  StopClip();
  if (!_clip || !IsActive()) return;
  // Remembered from the moment of the start: a later SetLooping changes nothing here until the
  // next Play, and IsPlaying answers from it even without a device.
  _isLoopOn = _isLooping;
  if (auto* audio = Audio::Current()) audio->Start(*this, _clip, 1, false);
}

void AudioSource::PlayOneShot(Ref<AudioClip> clip, float scale) const {
  auto* audio = Audio::Current();
  if (audio && clip && IsActive()) audio->Start(*this, std::move(clip), scale, true);
}

void AudioSource::Stop() {
  _isLoopOn = false;
  if (auto* audio = Audio::Current()) audio->Stop(*this, true);
}

void AudioSource::StopClip() {
  _isLoopOn = false;
  if (auto* audio = Audio::Current()) audio->Stop(*this, false);
}

bool AudioSource::IsPlaying() const {
  if (_isLoopOn) return true;
  auto* audio = Audio::Current();
  return audio && audio->IsPlaying(*this);
}

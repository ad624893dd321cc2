/*
 * Plays effects and music through two players added in Awake. The first call for a name loads its
 * clip and plays it once read; later ones use the kept clip.
 */
#include "sample/sounds/SoundBox.h"

#include "engine/core/Time.h"
#include "sample/saves/VolumeSaveData.h"

namespace {
Handle<SoundBox> current;
}

void SoundBox::Awake() {
  current = this;
  _effectPlayer = GetNode().Add<SoundPlayer>();
  _musicPlayer = GetNode().Add<BGMPlayer>();
  _effectPlayer->Initialize();
  _musicPlayer->Initialize();
  SetVolumes(*VolumeSaveData::Load());
  if (!_music.empty()) PlayMusicAsync().Forget();
}

void SoundBox::SetVolumes(const VolumeSaveData& volumes) {
  current->_musicPlayer->SetVolume(volumes.Music);
  current->_effectPlayer->SetVolume(volumes.Effects);
}

void SoundBox::Play(const std::string& name, float volume) {
  if (!current) return;
  auto [sound, isNew] = current->_sounds.try_emplace(name);
  // The entry comes before the clip, so calls during the load don't start another.
  if (isNew) return current->ReadAsync(name).Forget();
  const double now = Time::Now(Clock::Real);
  if (!sound->second.Clip || now < sound->second.Again) return;
  // With 0.07, a call 0.05 seconds later is dropped, not queued.
  sound->second.Again = now + current->_pause;
  current->_effectPlayer->PlayOneShot(sound->second.Clip, volume);
}

Task<> SoundBox::ReadAsync(std::string name) {
  Ref<AudioClip> clip = co_await AudioClip::LoadAsync("Sound/Se/" + name);
  // A null clip keeps its entry, so the name isn't loaded again and stays silent.
  _sounds[name].Clip = clip;
  if (clip && current) Play(name);
}

Task<> SoundBox::PlayMusicAsync() {
  Ref<AudioClip> clip = co_await AudioClip::LoadAsync("Sound/Bgm/" + _music);
  if (clip && _musicPlayer) _musicPlayer->PlayLoop(clip, 1);
}

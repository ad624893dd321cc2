#pragma once
#include "engine/audio/AudioSource.h"
#include "framework/sound/ISoundPlayer.h"

/// Plays effects: any number of them once, and up to four loops. A fifth loop takes the place of the oldest source.
class SoundPlayer : public Component, public ISoundPlayer {
public:
  float Volume() const override { return _volume; }
  /// Loops that were started more quietly get the full volume too.
  void SetVolume(float value) override;
  bool IsPlay() const override;
  void Initialize() override;
  void PlayOneShot(Ref<AudioClip> clip, float volumeScale) override;
  void PlayLoop(Ref<AudioClip> clip, float volumeScale) override;
  void Stop() override;
  void StopLoop() override;
  void Stop(Ref<AudioClip> clip) override;

  /// The loops' sources, the oldest first. One that somebody destroyed reads as none.
  virtual const std::vector<Handle<AudioSource>>& GetAudioSources() const { return _loopSourceList; }

protected:
  void Awake() override { Initialize(); }
  float _volume = 1;

private:
  Handle<AudioSource> AddLoopSource();

  Handle<AudioSource> _sourceOneShot;
  std::vector<Handle<AudioSource>> _loopSourceList;
};

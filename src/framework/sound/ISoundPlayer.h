#pragma once
#include "engine/audio/AudioClip.h"

/// What plays sounds of one kind, once or in a loop, at a common volume.
class ISoundPlayer {
public:
  virtual ~ISoundPlayer() = default;
  /// 0 to 1.
  virtual float Volume() const = 0;
  virtual void SetVolume(float value) = 0;
  /// Whether a loop plays; what plays once doesn't count.
  virtual bool IsPlay() const = 0;
  virtual void Initialize() = 0;
  virtual void PlayOneShot(Ref<AudioClip> clip, float volumeScale) = 0;
  virtual void PlayLoop(Ref<AudioClip> clip, float volumeScale) = 0;
  virtual void Stop() = 0;
  virtual void StopLoop() = 0;
  /// Ends the loops of this clip.
  virtual void Stop(Ref<AudioClip> clip) = 0;
};

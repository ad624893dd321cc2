#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

/// Plays sounds, heard the same from everywhere. It falls silent when it or its node is switched off or destroyed.
class AudioSource : public Component {
public:
  /// What `Play` plays. Another clip ends the present one.
  const Ref<AudioClip>& Clip() const { return _clip; }
  void SetClip(Ref<AudioClip> clip);
  bool IsLooping() const { return _isLooping; }
  void SetLooping(bool isLooping) { _isLooping = isLooping; }
  /// 0 to 1, at once for all that it plays.
  float Volume() const { return _volume; }
  void SetVolume(float volume);

  /// Starts its clip from the beginning.
  void Play();
  /// Plays a clip once beside all others, at a part of the source's volume. Equal ones of one frame sound as one, the
  /// loudest.
  void PlayOneShot(Ref<AudioClip> clip, float scale = 1) const;
  /// Ends its clip and its one-shots.
  void Stop();
  /// Whether its own clip plays. Without a sound device only a looping one does.
  bool IsPlaying() const;

protected:
  void OnDisable() override { Stop(); }
  void OnDestroy() override { Stop(); }

private:
  void StopClip();

  Ref<AudioClip> _clip;
  float _volume = 1;
  bool _isLooping = false;
  bool _isLoopOn = false;
};

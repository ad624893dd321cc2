#pragma once
#include "framework/sound/SoundPlayer.h"

/// Plays background music: a new track replaces the present one by a cross-fade, and stopping fades out. Fades go on
/// while the game stands still. While one runs, tracks and volumes are only noted: the track asked for last is played
/// after the fade.
class BGMPlayer : public SoundPlayer {
public:
  /// The player's volume, not that of the moment.
  float Volume() const override { return _realVolume; }
  void SetVolume(float value) override;
  using SoundPlayer::Stop;
  void PlayLoop(Ref<AudioClip> clip, float volume) override;
  void Stop() override;

protected:
  void OnDisable() override;

private:
  Routine CrossFade();
  Routine FadeToStop();
  // They move the momentary volume by a frame's share and answer false when it has arrived.
  bool FadeOut(float speed);
  bool FadeIn();

  bool _fading = false;
  Ref<AudioClip> _reserveClip;
  float _realVolume = 1;
};

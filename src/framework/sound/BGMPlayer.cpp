/*
 * Fades music by moving the inherited volume frame by frame, while `_realVolume` keeps the level
 * to return to. `_fading` makes new tracks and volumes wait, and each fade ends by looking at
 * `_reserveClip` for a track asked for meanwhile.
 */
#include "framework/sound/BGMPlayer.h"

#include "engine/core/Waits.h"

void BGMPlayer::SetVolume(float value) {
  _realVolume = std::clamp(value, 0.0f, 1.0f);
  if (!_fading) SoundPlayer::SetVolume(_realVolume);
}

void BGMPlayer::PlayLoop(Ref<AudioClip> clip, float volume) {
  _reserveClip = clip;
  if (_fading) return;
  StopRoutines();
  if (IsPlay()) {
    StartRoutine(CrossFade());
  } else {
    SoundPlayer::PlayLoop(std::move(clip), volume);
  }
}

void BGMPlayer::Stop() {
  // Otherwise `FadeToStop` would start the old track again at its end.
  _reserveClip = nullptr;
  StopRoutines();
  StartRoutine(FadeToStop());
}

void BGMPlayer::OnDisable() {
  _fading = false;  // routines have ended
  SoundPlayer::SetVolume(_realVolume);
}

bool BGMPlayer::FadeOut(float speed) {
  // From full volume, a speed of 2 takes half a second, 0.5 two seconds.
  SoundPlayer::SetVolume(_volume - Time::Delta(Clock::Real) * speed);
  return _volume > 0;
}

bool BGMPlayer::FadeIn() {
  SoundPlayer::SetVolume(std::min(_volume + Time::Delta(Clock::Real), _realVolume));
  return _volume < _realVolume;
}

Routine BGMPlayer::CrossFade() {
  _fading = true;
  while (FadeOut(2)) co_await NextFrame();
  SoundPlayer::Stop();
  Ref<AudioClip> started = _reserveClip;
  SoundPlayer::PlayLoop(started, 1);
  while (FadeIn() && _reserveClip == started) co_await NextFrame();
  _fading = false;
  if (_reserveClip != started) PlayLoop(_reserveClip, 1);  // fades out from where it is
}

Routine BGMPlayer::FadeToStop() {
  _fading = true;
  while (FadeOut(0.5f)) co_await NextFrame();
  SoundPlayer::Stop();
  // Cleared first, or the two calls below would only note their values.
  _fading = false;
  SetVolume(_realVolume);
  if (_reserveClip) PlayLoop(_reserveClip, 1);
}

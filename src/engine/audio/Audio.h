#pragma once
#include <optional>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Mixer.h"
#include "engine/core/FrameLoop.h"

typedef uint32_t SDL_AudioDeviceID;

/// Hears the game in place of a device, a frame of the game at a time.
class AudioTap {
public:
  virtual ~AudioTap() = default;
  /// A sound begins, at this volume.
  virtual void Start(const std::string& clip, float volume) = 0;
  /// What one would have heard since the last call, in stereo at the mixer's rate.
  virtual void Hear(std::span<const float> samples) = 0;
};

/// The sound device and what it plays. There is one for each frame loop. Without it, or on a machine without a device,
/// the game is silent: clips hold no sound, and playing them does nothing.
class Audio {
public:
  explicit Audio(FrameLoop& loop, AudioTap* tap = nullptr);
  ~Audio();
  Audio(const Audio&) = delete;

  /// Silent, until it goes on where it was.
  void Pause(bool paused);

private:
  friend class AudioClip;
  friend class AudioSource;

  /// What one of the mixer's voices plays.
  struct Voice {
    Ref<AudioClip> Clip;  // null while it is free
    const AudioSource* Source = nullptr;
    float Scale = 1;
    bool IsOneShot = false;
    int64_t Frame = 0;
    float Volume() const;
  };

  static Audio* Current();  // null where it is silent
  void Start(const AudioSource& source, Ref<AudioClip> clip, float scale, bool isOneShot);
  void Stop(const AudioSource& source, bool alsoOneShots);
  void RenewVolume(const AudioSource& source);
  bool IsPlaying(const AudioSource& source) const;

  void Step();
  /// The frame at which a piece of music begins now.
  int64_t NextPhrase(const AudioClip& music) const;
  size_t FreeVoice() const;
  void End(size_t voice);

  std::optional<Mixer> _mixer;  // where somebody listens
  SDL_AudioDeviceID _device = 0;
  AudioTap* _tap;
  std::vector<Voice> _voices;
  std::unordered_map<std::string, int64_t>
      _left;  // the frame at which each piece of music was left, by its clip's name
};

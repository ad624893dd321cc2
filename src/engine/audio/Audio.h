#pragma once
#include <future>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/core/FrameLoop.h"

/// The sound device and what it plays. There is one for each frame loop. Without it, or on a machine without a device,
/// the game is silent: clips hold no samples, and playing them does nothing.
/// Fights end within a minute, so music that comes back goes on where it was left, and blows vary a little in pitch.
class Audio {
public:
  explicit Audio(FrameLoop& loop);
  ~Audio();
  Audio(const Audio&) = delete;

private:
  friend class AudioClip;
  friend class AudioSource;

  /// One sound on one of the mixer's channels.
  struct Voice {
    Ref<AudioClip> Clip;  // null while the channel is free
    const AudioSource* Source = nullptr;
    float Scale = 1;
    bool IsOneShot = false;
    int64_t Frame = 0;
    double Start = 0;  // on the real clock
  };
  struct Decoding {
    Ref<AudioClip> Clip;
    std::future<AudioSamples> Samples;
  };

  static Audio* Current();  // null where it is silent
  void Decode(Ref<AudioClip> clip, std::string content);
  void Start(const AudioSource& source, Ref<AudioClip> clip, float scale, bool isOneShot);
  void Stop(const AudioSource& source, bool alsoOneShots);
  void RenewVolume(const AudioSource& source);
  bool IsPlaying(const AudioSource& source) const;

  void Step();
  int FreeChannel();
  void SetVolume(int channel);
  void End(int channel);

  bool _hasDevice = false;
  std::vector<Voice> _voices;
  size_t _starts = 0;
  std::vector<Decoding> _decoding;
  std::vector<Ref<AudioClip>> _short;               // kept, since effects come again and again
  std::unordered_map<std::string, double> _played;  // seconds of each piece of music, by its clip's name
};

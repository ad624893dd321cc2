#pragma once
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/audio/SoundFile.h"

/// Adds up what sounds, in stereo. The device's thread, or whoever records, takes the sum from it bit by bit.
class Mixer {
public:
  static constexpr int32_t Rate = 48000, Channels = 2;

  explicit Mixer(size_t voices) : _voices(voices) {}

  /// Plays the part of the sound between two frames, over and over where it loops. What the voice has played is cut
  /// off.
  void Start(size_t voice, std::shared_ptr<const SoundFile> sound, int64_t first, int64_t end, bool isLooping,
             float volume);
  void SetVolume(size_t voice, float volume);
  /// Lets it fade for a moment: a tone that is cut off ends in a click.
  void End(size_t voice);
  bool IsPlaying(size_t voice) const;
  /// The frame of its sound that comes next.
  int64_t Place(size_t voice) const;

  /// The next frames: left, right, left, right …
  void Fill(std::span<float> samples);

private:
  struct Voice {
    bool IsOn = false, IsLooping = false, IsEnding = false;
    std::shared_ptr<const SoundFile> Sound;
    std::unique_ptr<OggReader> Reader;  // of music
    int64_t Place = 0, First = 0, End = 0;
    float Volume = 0, Goal = 0;  // it glides there

    void AddTo(std::span<float> samples);
    size_t Read(std::span<int16_t> samples);
  };

  mutable std::mutex _mutex;
  std::vector<Voice> _voices;
  float _gain = 1;  // less than that for a moment where the sum would be too loud
};

#pragma once
#include <fstream>
#include <string>

#include "engine/audio/Audio.h"

/// Writes what a player would hear into a .wav file, and beside it a .tsv file with a line for each sound that begins:
/// the second, its clip, its volume, and whether a window covers the field.
class Recording : public AudioTap {
public:
  /// Throws `std::runtime_error` where the file can't be written.
  explicit Recording(const std::string& wavFile);
  ~Recording() override;

  void Start(const std::string& clip, float volume) override;
  void Hear(std::span<const float> samples) override;

private:
  void WriteHeader();

  std::ofstream _wave, _starts;
  uint32_t _frames = 0;
};

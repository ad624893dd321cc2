#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// What a sound file holds, at the mixer's rate. A short sound is unpacked at once, a piece of music while it plays.
/// - An .ogg file may be a chain of several: takes of one sound, equally long. Each start plays the next one.
/// - A comment PHRASE=24.5: music that comes back begins with its next phrase of so many seconds. Without it, it begins
///   anew.
struct SoundFile {
  int32_t Channels = 1;
  int64_t Length = 0;            ///< In frames.
  std::vector<int16_t> Samples;  ///< Of a short sound.
  std::string Packed;            ///< The file of a longer one.
  int32_t Takes = 1;
  int64_t Phrase = 0;  ///< In frames.

  /// An .ogg or .wav file. Null where it can't be read, or has another rate.
  static std::shared_ptr<const SoundFile> Read(std::string content);
};

/// Unpacks an .ogg file that lies in memory.
class OggReader {
public:
  explicit OggReader(const std::string& packed);
  ~OggReader();
  OggReader(const OggReader&) = delete;

  /// Nothing where it is no such file.
  std::optional<SoundFile> ReadHeader() const;
  void GoTo(int64_t frame);
  /// Fills in the next samples, and tells how many. There are none left at the end, or where the file is damaged.
  size_t Read(int16_t* samples, size_t most);

private:
  struct State;
  std::unique_ptr<State> _state;
};

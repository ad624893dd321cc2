/*
 * Streams the samples it hears into a 16-bit WAV file and notes each starting sound in a table
 * next to it. The header goes out twice: first with a length of zero to hold its place, then again
 * on destruction, over the same 44 bytes.
 */
#include "tools/playtest/Recording.h"

#include <cmath>
#include <stdexcept>

#include "battle/root/BattleManager.h"

Recording::Recording(const std::string& wavFile)
    : _wave(wavFile, std::ios::binary), _starts(wavFile.substr(0, wavFile.rfind('.')) + ".tsv") {
  if (!_wave || !_starts) throw std::runtime_error(wavFile + " can't be written");
  WriteHeader();
}

/// Only now the length is known.
Recording::~Recording() {
  _wave.seekp(0);
  WriteHeader();
}

void Recording::WriteHeader() {
  constexpr uint32_t frameSize = Mixer::Channels * sizeof(int16_t), headerSize = 44, formatSize = 16;
  constexpr uint32_t plain = 1, bits = 16;
  // Writes the lowest bytes of the value first, as WAV wants them, which relies on a little-endian
  // machine.
  auto number = [this](uint32_t value, int size) { _wave.write(reinterpret_cast<const char*>(&value), size); };
  _wave << "RIFF";
  // Counts what follows the first 8 bytes: 36 for an empty recording.
  number(headerSize - 8 + _frames * frameSize, 4);
  _wave << "WAVEfmt ";
  number(formatSize, 4);
  number(plain, 2);
  number(Mixer::Channels, 2);
  number(Mixer::Rate, 4);
  number(Mixer::Rate * frameSize, 4);
  number(frameSize, 2);
  number(bits, 2);
  _wave << "data";
  number(_frames * frameSize, 4);
}

void Recording::Start(const std::string& clip, float volume) {
  const bool isCovered = BattleManager::IsExist() && !BattleManager::Instance()->IsBattleScreenMode();
  // The time comes from the frames written so far, not from a clock, so it matches the position in
  // the WAV file.
  _starts << double(_frames) / Mixer::Rate << '\t' << clip << '\t' << volume << '\t' << isCovered << '\n';
}

void Recording::Hear(std::span<const float> samples) {
  std::vector<int16_t> levels;
  // Expects samples from -1 to 1: 1 becomes 32767 and 0.5 becomes 16384.
  for (const float sample : samples) levels.push_back(int16_t(std::lround(sample * 32767)));
  _wave.write(reinterpret_cast<const char*>(levels.data()), std::streamsize(levels.size() * sizeof(int16_t)));
  _frames += uint32_t(samples.size() / Mixer::Channels);
}

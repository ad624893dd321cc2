/*
 * Turns the content of a sound file into samples at the mixer's rate, without resampling: another
 * rate is refused. What begins with RIFF goes to SDL, all else to vorbisfile, which reads from the
 * string through callbacks. Short sounds are unpacked here in full; longer ones keep their packed
 * bytes, which an OggReader unpacks later, piece by piece.
 */
#include "engine/audio/SoundFile.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <cmath>
#include <cstring>

#include "engine/audio/Mixer.h"

namespace {
// 480000 frames; a sound of just this length is still unpacked.
constexpr int64_t longestUnpacked = int64_t(10) * Mixer::Rate;

std::shared_ptr<const SoundFile> ReadWave(const std::string& content) {
  SDL_AudioSpec spec;
  uint8_t* samples = nullptr;
  uint32_t size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1, &spec, &samples, &size)) {
    return nullptr;
  }
  auto sound = std::make_shared<SoundFile>();
  sound->Channels = spec.channels;
  sound->Samples.resize(size / sizeof(int16_t));
  sound->Length = int64_t(sound->Samples.size()) / spec.channels;
  std::memcpy(sound->Samples.data(), samples, sound->Samples.size() * sizeof(int16_t));
  SDL_FreeWAV(samples);
  // Judged only after SDL's buffer is freed, so that a refused file doesn't leave it behind.
  const bool fits = spec.format == AUDIO_S16SYS && spec.freq == Mixer::Rate && spec.channels <= Mixer::Channels;
  return fits ? sound : nullptr;
}
}  // namespace

std::shared_ptr<const SoundFile> SoundFile::Read(std::string content) {
  if (content.starts_with("RIFF")) return ReadWave(content);
  OggReader reader(content);
  auto header = reader.ReadHeader();
  if (!header) return nullptr;
  auto sound = std::make_shared<SoundFile>(std::move(*header));
  if (sound->Length > longestUnpacked) {
    // The reader refers to this string, so it must not read any more from here on. The header was
    // copied out before.
    sound->Packed = std::move(content);
  } else {
    sound->Samples.resize(size_t(sound->Length * sound->Channels));
    // In samples, while GoTo counts frames. Four takes in 96000 stereo frames make 192000 samples:
    // each take has 48000 of them, and they begin at the frames 0, 24000, 48000 and 72000.
    const size_t take = sound->Samples.size() / size_t(sound->Takes);
    for (int32_t i = 0; i < sound->Takes; ++i) {  // the library loses its way from one to the next
      reader.GoTo(sound->Length / sound->Takes * i);
      if (reader.Read(sound->Samples.data() + take * size_t(i), take) < take) return nullptr;
    }
  }
  return sound;
}

// What vorbisfile needs to treat a string as a file. It holds only a reference, so the string must
// outlive the reader; a mixer's voice sees to that by holding the sound beside it.
struct OggReader::State {
  explicit State(const std::string& packed) : Packed(packed) {
    const ov_callbacks memory = {Take, Seek, nullptr, [](void* state) { return long(((State*)state)->Place); }};
    IsOpen = ov_open_callbacks(this, &File, nullptr, 0, memory) == 0;
  }
  ~State() {
    if (IsOpen) ov_clear(&File);
  }
  State(const State&) = delete;

  // Behaves like fread: it returns whole items, and 0 at the end of the string.
  static size_t Take(void* to, size_t size, size_t count, void* state) {
    auto& [packed, place, file, isOpen] = *static_cast<State*>(state);
    const size_t taken = std::min(size * count, packed.size() - place);
    std::memcpy(to, packed.data() + place, taken);
    place += taken;
    return taken / size;
  }
  static int Seek(void* state, ogg_int64_t offset, int from) {
    auto& [packed, place, file, isOpen] = *static_cast<State*>(state);
    const int64_t start = from == SEEK_SET ? 0 : int64_t(from == SEEK_CUR ? place : packed.size());
    // As with fseek, a target outside the string fails and leaves the place as it was. The place
    // just behind the last byte is allowed.
    if (start + offset < 0 || start + offset > int64_t(packed.size())) return -1;
    place = size_t(start + offset);
    return 0;
  }

  const std::string& Packed;
  size_t Place = 0;
  OggVorbis_File File{};
  bool IsOpen = false;
};

OggReader::OggReader(const std::string& packed) : _state(std::make_unique<State>(packed)) {}
OggReader::~OggReader() = default;

std::optional<SoundFile> OggReader::ReadHeader() const {
  if (!_state->IsOpen) return std::nullopt;
  const auto* info = ov_info(&_state->File, -1);
  // With -1 this is the length of the whole chain, all takes together.
  const int64_t length = ov_pcm_total(&_state->File, -1);
  if (info->rate != Mixer::Rate || info->channels > Mixer::Channels || length <= 0) return std::nullopt;
  // In seconds: "24.5" becomes 1176000 frames. Without the comment the phrase is 0.
  const char* phrase = vorbis_comment_query(ov_comment(&_state->File, -1), "PHRASE", 0);
  return SoundFile{.Channels = info->channels,
                   .Length = length,
                   .Samples = {},
                   .Packed = {},
                   .Takes = int32_t(ov_streams(&_state->File)),
                   .Phrase = phrase ? std::llround(std::strtod(phrase, nullptr) * Mixer::Rate) : 0};
}

void OggReader::GoTo(int64_t frame) { ov_pcm_seek(&_state->File, frame); }

size_t OggReader::Read(int16_t* samples, size_t most) {
  constexpr int isBigEndian = SDL_BYTEORDER == SDL_BIG_ENDIAN, sampleSize = sizeof(int16_t), isSigned = 1;
  size_t count = 0;
  // One ov_read may give far less than was asked for, so it is repeated. A hole is a gap in the
  // data, behind which reading can go on; 0 is the end, and other negative values are errors.
  while (count < most) {
    int stream;
    const long bytes = ov_read(&_state->File, reinterpret_cast<char*>(samples + count),
                               int((most - count) * sampleSize), isBigEndian, sampleSize, isSigned, &stream);
    if (bytes == OV_HOLE) continue;
    if (bytes <= 0) break;
    count += size_t(bytes) / sampleSize;
  }
  return count;
}

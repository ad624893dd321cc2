/*
 * Sums the voices into one stereo buffer. The control calls change a voice under the same mutex
 * that Fill holds, so a change takes effect between two buffers. Each voice adds its share while
 * its volume glides to its goal, then a common gain keeps the peaks down.
 */
#include "engine/audio/Mixer.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr float glideSeconds = 0.01f, fadeSeconds = 0.1f, recoverySeconds = 0.25f;
/// Players find both sliders in the middle. The game is then as loud as others on a phone, and they can turn it up.
constexpr float loudness = 2;
constexpr float highest = 0.74f;  // what lies between two samples may be higher still
}  // namespace

void Mixer::Start(size_t voice, std::shared_ptr<const SoundFile> sound, int64_t first, int64_t end, bool isLooping,
                  float volume) {
  Voice started{.IsOn = first < end, .IsLooping = isLooping, .Sound = std::move(sound)};
  started.Place = started.First = first;
  started.End = end;
  started.Volume = started.Goal = volume;
  if (!started.Sound->Packed.empty()) {
    started.Reader = std::make_unique<OggReader>(started.Sound->Packed);
    started.Reader->GoTo(first);
    // Music that began in the middle still loops from its very beginning.
    started.First = 0;
  }
  // The reader is opened and placed before the lock, so Fill waits only for the swap. The old
  // voice goes with `started`, after the lock is released.
  std::lock_guard lock(_mutex);
  std::swap(_voices[voice], started);
}

void Mixer::SetVolume(size_t voice, float volume) {
  std::lock_guard lock(_mutex);
  // A voice that ends must keep its goal of 0, or it would never fall silent and become free.
  if (!_voices[voice].IsEnding) _voices[voice].Goal = volume;
}

void Mixer::End(size_t voice) {
  std::lock_guard lock(_mutex);
  _voices[voice].IsEnding = true;
  _voices[voice].Goal = 0;
}

bool Mixer::IsPlaying(size_t voice) const {
  std::lock_guard lock(_mutex);
  return _voices[voice].IsOn;
}

int64_t Mixer::Place(size_t voice) const {
  std::lock_guard lock(_mutex);
  return _voices[voice].Place;
}

void Mixer::Fill(std::span<float> samples) {
  std::ranges::fill(samples, 0.0f);
  std::lock_guard lock(_mutex);
  for (auto& voice : _voices) voice.AddTo(samples);
  for (size_t i = 0; i < samples.size(); i += Channels) {
    const float peak = loudness * std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
    // The gain drops at once but recovers by 1/12000 a frame. A sample of 0.74 makes a peak of
    // 1.48, so the gain falls to 0.5. Both sides share it, which keeps their balance.
    _gain = std::min(_gain + 1 / (recoverySeconds * Rate), 1.0f);
    if (peak * _gain > highest) _gain = highest / peak;
    for (size_t side = 0; side < Channels; ++side) samples[i + side] *= loudness * _gain;
  }
}

void Mixer::Voice::AddTo(std::span<float> samples) {
  // Per frame 1/480 for a change of volume and 1/4800 for an ending, so the way from 1 to 0 takes
  // 4800 frames.
  const float step = 1 / ((IsEnding ? fadeSeconds : glideSeconds) * Rate);
  const auto channels = size_t(IsOn ? Sound->Channels : 1);
  std::array<int16_t, 1024> block;
  for (size_t frame = 0; IsOn && frame < samples.size() / Channels;) {
    const size_t most = std::min(samples.size() / Channels - frame, block.size() / channels);
    const size_t count = Read({block.data(), most * channels}) / channels;
    for (size_t i = 0; i < count; ++i, ++frame) {
      Volume += std::clamp(Goal - Volume, -step, step);
      for (size_t side = 0; side < Channels; ++side) {
        // A mono sound has `side % 1`, which is 0, and so goes to both sides.
        samples[frame * Channels + side] += Volume / 32768 * block[i * channels + side % channels];
      }
    }
    IsOn = count > 0 && !(IsEnding && Volume == 0);
  }
}

/// Up to the end of the part, then from its beginning where it loops.
size_t Mixer::Voice::Read(std::span<int16_t> samples) {
  if (Place >= End) {
    if (!IsLooping) return 0;
    Place = First;
    if (Reader) Reader->GoTo(First);
  }
  // Never reads past End. A loop therefore gives a short count here, and the next call goes back
  // to First; only 0 tells AddTo that the voice is over.
  const size_t most = std::min(samples.size(), size_t((End - Place) * Sound->Channels));
  const size_t count = Reader ? Reader->Read(samples.data(), most) : most;
  if (!Reader) std::copy_n(Sound->Samples.begin() + Place * Sound->Channels, count, samples.begin());
  Place += int64_t(count) / Sound->Channels;
  return count;
}

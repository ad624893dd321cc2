#include "engine/audio/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <cmath>

#include "engine/core/Log.h"

namespace {
constexpr int rate = 48000, channels = 2, bytesPerSecond = rate * channels * 2;
constexpr int bufferLength = 1024;  // samples: 21 ms from the call to the ear
constexpr int mostVoices = 64;
constexpr int fadeLength = 100;  // ms: a tone that is cut off ends in a click
constexpr int frameSize = channels * 2;
constexpr uint32_t shortLength = 10 * bytesPerSecond, blowLength = bytesPerSecond / 4;

Audio* current = nullptr;

/// The same sound, so much higher and shorter.
Mix_Chunk* Tuned(const Mix_Chunk& sound, double pitch) {
  const auto* from = reinterpret_cast<const int16_t*>(sound.abuf);
  const auto frames = size_t(double(sound.alen / frameSize - 1) / pitch);
  auto* to = static_cast<int16_t*>(SDL_malloc(std::max<size_t>(frames, 1) * frameSize));
  for (size_t i = 0; i < frames * channels; ++i) {
    const double place = double(i / channels) * pitch;
    const size_t at = size_t(place) * channels + i % channels;
    to[i] = int16_t(std::lerp(from[at], from[at + channels], place - std::floor(place)));
  }
  auto* tuned = Mix_QuickLoad_RAW(reinterpret_cast<uint8_t*>(to), uint32_t(frames * frameSize));
  tuned->allocated = 1;  // it owns its samples
  return tuned;
}

/// Runs on a thread of its own, so that a piece of music doesn't halt the frames. Music begins after `played` seconds.
AudioSamples DecodeSamples(const std::string& content, double played) {
  static std::mutex oneAtATime;  // the mixer's readers share their state
  std::lock_guard lock(oneAtATime);
  Mix_Chunk* sound = Mix_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1);
  SDL_TLSCleanup();  // what SDL keeps for each thread
  if (!sound) return {};
  if (sound->alen > shortLength) {
    const std::span frames(reinterpret_cast<uint32_t*>(sound->abuf), sound->alen / frameSize);
    std::ranges::rotate(frames, frames.begin() + int64_t(played * rate) % int64_t(frames.size()));
  }
  if (sound->alen < frameSize || sound->alen > blowLength) return {sound};
  return {sound, Tuned(*sound, 0.95), Tuned(*sound, 1.05)};
}
}  // namespace

Audio::Audio(FrameLoop& loop) {
  if (current) throw std::logic_error("there is an audio already");
  current = this;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(rate, AUDIO_S16SYS, channels, bufferLength) != 0) {
    LogInfo(std::string("There is no sound: ") + SDL_GetError());
    return;
  }
  _hasDevice = true;
  _voices.resize(size_t(Mix_AllocateChannels(mostVoices)));
  loop.Do(Phase::Transfers, [this] { Step(); });
}

Audio::~Audio() {
  for (auto& decoding : _decoding) decoding.Clip->_samples = decoding.Samples.get();
  if (_hasDevice) Mix_HaltChannel(-1);
  _voices.clear();
  _decoding.clear();
  _short.clear();
  if (_hasDevice) Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  current = nullptr;
}

Audio* Audio::Current() { return current && current->_hasDevice ? current : nullptr; }

void Audio::Decode(Ref<AudioClip> clip, std::string content) {
  auto samples = std::async(std::launch::async, DecodeSamples, std::move(content), _played[clip->Name()]);
  _decoding.push_back({std::move(clip), std::move(samples)});
}

void Audio::Step() {
  for (auto& voice : _voices) {
    if (voice.Clip && !Mix_Playing(int(&voice - _voices.data()))) voice = {};
  }
  auto isReady = [](Decoding& one) {
    return one.Samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  };
  auto ready = std::ranges::stable_partition(_decoding, std::not_fn(isReady));
  std::vector<Decoding> ended(std::move_iterator(ready.begin()), std::move_iterator(ready.end()));
  _decoding.erase(ready.begin(), ready.end());
  for (auto& [clip, future] : ended) {
    clip->_samples = future.get();
    const bool isSound = !clip->_samples.empty();
    if (!isSound) LogError(clip->Name() + ": this is no sound that can be read");
    if (isSound && clip->_samples[0]->alen <= shortLength) _short.push_back(clip);
    clip->_decoded.Set(isSound);
  }
}

void Audio::Start(const AudioSource& source, Ref<AudioClip> clip, float scale, bool isOneShot) {
  if (clip->_samples.empty()) return;
  int64_t frame = Time::Frame();
  for (auto& voice : _voices) {
    if (!isOneShot || !voice.IsOneShot || voice.Clip != clip || voice.Frame != frame) continue;
    if (scale * source.Volume() <= voice.Scale * voice.Source->Volume()) return;
    voice.Scale = scale;
    voice.Source = &source;
    return SetVolume(int(&voice - _voices.data()));
  }

  int channel = FreeChannel();
  if (channel < 0) return;
  End(channel);
  Mix_HaltChannel(channel);
  _voices[channel] = {clip, &source, scale, isOneShot, frame, Time::Now(Clock::Real)};
  SetVolume(channel);
  Mix_PlayChannel(channel, clip->_samples[++_starts % clip->_samples.size()],
                  source.IsLooping() && !isOneShot ? -1 : 0);
}

/// Where all are taken, the oldest one-shot makes room.
int Audio::FreeChannel() {
  int oldest = -1;
  for (int i = 0; i < int(_voices.size()); ++i) {
    if (!Mix_Playing(i)) return i;
    if (_voices[i].IsOneShot && (oldest < 0 || _voices[i].Frame < _voices[oldest].Frame)) oldest = i;
  }
  return oldest;
}

void Audio::SetVolume(int channel) {
  auto& voice = _voices[channel];
  Mix_Volume(channel, int(std::lround(std::clamp(voice.Scale * voice.Source->Volume(), 0.0f, 1.0f) * MIX_MAX_VOLUME)));
}

void Audio::RenewVolume(const AudioSource& source) {
  for (int i = 0; i < int(_voices.size()); ++i) {
    if (_voices[i].Source == &source) SetVolume(i);
  }
}

void Audio::Stop(const AudioSource& source, bool alsoOneShots) {
  for (int i = 0; i < int(_voices.size()); ++i) {
    if (_voices[i].Source != &source || (_voices[i].IsOneShot && !alsoOneShots)) continue;
    End(i);
  }
}

void Audio::End(int channel) {
  if (!Mix_FadeOutChannel(channel, fadeLength)) Mix_HaltChannel(channel);
  auto voice = std::exchange(_voices[channel], {});
  if (voice.Clip && !voice.IsOneShot) _played[voice.Clip->Name()] += Time::Now(Clock::Real) - voice.Start;
}

bool Audio::IsPlaying(const AudioSource& source) const {
  for (int i = 0; i < int(_voices.size()); ++i) {
    if (_voices[i].Source == &source && !_voices[i].IsOneShot && Mix_Playing(i)) return true;
  }
  return false;
}

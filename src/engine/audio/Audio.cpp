/*
 * Plays sounds through an SDL device or, with a tap, by filling a buffer once a frame. A voice
 * here and its counterpart in the mixer share an index: Start fills both, and Step clears the
 * entries whose sound has run out. Stop keeps the place of a sound that was no one-shot under its
 * clip's name, and a later Start can go on from there. Without a device the mixer is dropped and
 * Current gives null.
 */
#include "engine/audio/Audio.h"

#include <SDL.h>

#include <cmath>

#include "engine/core/Log.h"

namespace {
constexpr uint16_t bufferLength = 1024;  // frames: 21 ms from the call to the ear
constexpr size_t mostVoices = 64;
constexpr float longestStep = 0.1f;  // a tap hears no more of the hours for which a player was away

Audio* current = nullptr;

SDL_AudioDeviceID OpenDevice(Mixer& mixer) {
  SDL_AudioSpec spec{};
  spec.freq = Mixer::Rate;
  spec.format = AUDIO_F32SYS;
  spec.channels = Mixer::Channels;
  spec.samples = bufferLength;
  spec.userdata = &mixer;
  // SDL calls this on a thread of its own and gives the size in bytes, while Fill takes a count of
  // floats.
  spec.callback = [](void* mixer, uint8_t* samples, int size) {
    static_cast<Mixer*>(mixer)->Fill({reinterpret_cast<float*>(samples), size_t(size) / sizeof(float)});
  };
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
  return SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
}
}  // namespace

Audio::Audio(FrameLoop& loop, AudioTap* tap) : _tap(tap) {
  if (current) throw std::logic_error("there is an audio already");
  current = this;
  _mixer.emplace(mostVoices);
  if (!_tap) _device = OpenDevice(*_mixer);
  if (!_tap && !_device) {
    LogInfo(std::string("There is no sound: ") + SDL_GetError());
    _mixer.reset();
    return;
  }
  _voices.resize(mostVoices);
  Pause(false);
  loop.Do(Phase::Transfers, [this] { Step(); });
}

Audio::~Audio() {
  // The device goes first, as its callback uses the mixer until it is closed.
  if (_device) SDL_CloseAudioDevice(_device);
  if (!_tap) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  current = nullptr;
}

void Audio::Pause(bool paused) {
  if (_device) SDL_PauseAudioDevice(_device, paused);
}

Audio* Audio::Current() { return current && current->_mixer ? current : nullptr; }

float Audio::Voice::Volume() const { return std::clamp(Scale * Source->Volume(), 0.0f, 1.0f); }

void Audio::Step() {
  if (_tap) {
    const float seconds = std::min(Time::Delta(Clock::Real), longestStep);
    std::vector<float> samples(size_t(std::lround(seconds * Mixer::Rate)) * Mixer::Channels);
    _mixer->Fill(samples);
    _tap->Hear(samples);
  }
  for (size_t i = 0; i < _voices.size(); ++i) {
    if (_voices[i].Clip && !_mixer->IsPlaying(i)) _voices[i] = {};
  }
}

void Audio::Start(const AudioSource& source, Ref<AudioClip> clip, float scale, bool isOneShot) {
  auto sound = clip->_sound;
  if (!sound) return;
  const int64_t frame = Time::Frame();
  for (size_t i = 0; i < _voices.size(); ++i) {
    auto& voice = _voices[i];
    // One-shots of the same clip in the same frame share a voice at the louder volume, so they
    // don't add up.
    if (!isOneShot || !voice.IsOneShot || voice.Clip != clip || voice.Frame != frame) continue;
    if (scale * source.Volume() <= voice.Scale * voice.Source->Volume()) return;
    voice.Scale = scale;
    voice.Source = &source;
    return _mixer->SetVolume(i, voice.Volume());
  }

  const size_t i = FreeVoice();
  _voices[i] = {clip, &source, scale, isOneShot, frame};
  // Takes are equal parts of one sound, played in turn: 90000 frames in 3 takes give 0 to 30000,
  // then 30000 to 60000, and the fourth start is back at 0.
  const int64_t length = sound->Length / sound->Takes;
  const int64_t first = sound->Takes > 1 ? length * (clip->_starts++ % sound->Takes) : NextPhrase(*clip);
  const int64_t end = sound->Takes > 1 ? first + length : sound->Length;
  _mixer->Start(i, std::move(sound), first, end, source.IsLooping() && !isOneShot, _voices[i].Volume());
  if (_tap) _tap->Start(clip->Name(), _voices[i].Volume());
}

int64_t Audio::NextPhrase(const AudioClip& music) const {
  const int64_t phrase = music._sound->Phrase;
  auto left = _left.find(music.Name());
  if (phrase <= 0 || left == _left.end()) return 0;
  // Rounds up to the next phrase: left at 2500 with phrases of 1000, the music goes on at 3000. If
  // no more than half a phrase would follow, as in a sound of 3400, it begins anew.
  const int64_t next = (left->second + phrase - 1) / phrase * phrase;
  return next + phrase / 2 < music._sound->Length ? next : 0;
}

/// Where all are taken, the oldest one-shot makes room.
size_t Audio::FreeVoice() const {
  size_t oldest = 0;
  for (size_t i = 0; i < _voices.size(); ++i) {
    if (!_mixer->IsPlaying(i)) return i;
    // False sorts before true, so any one-shot counts as older than a voice that is none; among
    // equals the earlier frame wins.
    auto age = [this](size_t voice) { return std::pair(!_voices[voice].IsOneShot, _voices[voice].Frame); };
    if (age(i) < age(oldest)) oldest = i;
  }
  return oldest;
}

void Audio::RenewVolume(const AudioSource& source) {
  for (size_t i = 0; i < _voices.size(); ++i) {
    if (_voices[i].Source == &source) _mixer->SetVolume(i, _voices[i].Volume());
  }
}

void Audio::Stop(const AudioSource& source, bool alsoOneShots) {
  for (size_t i = 0; i < _voices.size(); ++i) {
    if (_voices[i].Source == &source && (!_voices[i].IsOneShot || alsoOneShots)) End(i);
  }
}

void Audio::End(size_t i) {
  _mixer->End(i);
  // The entry is freed before its clip's place is noted; one-shots leave none.
  auto voice = std::exchange(_voices[i], {});
  if (!voice.IsOneShot) _left[voice.Clip->Name()] = _mixer->Place(i);
}

bool Audio::IsPlaying(const AudioSource& source) const {
  for (size_t i = 0; i < _voices.size(); ++i) {
    if (_voices[i].Source == &source && !_voices[i].IsOneShot && _mixer->IsPlaying(i)) return true;
  }
  return false;
}

/*
 * Plays music and effects by name through two players on one node. The public calls decide at once
 * whether a request counts, by the music last wanted or the time an effect last started, and then
 * leave a routine to load the clip and play it when it arrives. `Initialize` has to run before
 * volumes or sources are read or a clip is loaded directly.
 */
#include "base/sound/SoundManager.h"

#include "framework/assets/IAssetLoader.h"
#include "framework/sound/BGMPlayer.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr double repeatSeconds = 0.1;

float HighestBgmVolume() { return GlobalConfigMaster::GetFloat(E_GlobalConfig::BgmVolumeMax); }
float HighestSeVolume() { return GlobalConfigMaster::GetFloat(E_GlobalConfig::SeVolumeMax); }
// A highest volume of 0 gives 0 instead of a division by zero; 0.4 of 0.8 gives 0.5.
float VolumeShare(float volume, float highest) { return highest == 0 ? 0 : std::clamp(volume / highest, 0.0f, 1.0f); }
}  // namespace

void SoundManager::Initialize(Ref<IAssetLoader> loader) {
  // The loader also serves as the mark that the players have been made.
  if (_loader) return;
  _loader = std::move(loader);
  auto node = Node::Create("SoundManager");
  node->KeepAcrossScenes();
  _sePlayer = node->Add<SoundPlayer>();
  _bgmPlayer = node->Add<BGMPlayer>();
}

void SoundManager::PlayBGM(const std::string& name) {
  if (!_bgmPlayer || name == _currentBgm) return;
  // Set before the loading begins, as `PlayBgmAsync` compares its name with this one when the clip
  // is there.
  _currentBgm = name;
  PlayBgmAsync(name).Forget();
}

void SoundManager::StopBgm() {
  // Without a name, music that is still loading won't start, and the same music can be asked for
  // again.
  _currentBgm.clear();
  if (_bgmPlayer) _bgmPlayer->Stop();
}

bool SoundManager::IsPlayingBGM() const { return _bgmPlayer && _bgmPlayer->IsPlay(); }

void SoundManager::PlaySe(const std::string& name, float volumeScale) {
  if (!_sePlayer || name.empty()) return;
  double now = Time::Now(Clock::Real);
  auto [last, isFirst] = _playingSe.try_emplace(name, now);
  // After a start at 5.00, the same effect is dropped at 5.05 and plays at 5.20. Dropped ones
  // don't renew the time, so a steady stream of requests is thinned out and not silenced.
  if (!isFirst && now - last->second < repeatSeconds) return;
  last->second = now;
  PlaySeAsync(name, volumeScale, false).Forget();
}

void SoundManager::PlaySeLoop(const std::string& name, float volumeScale) {
  if (_sePlayer) PlaySeAsync(name, volumeScale, true).Forget();
}

void SoundManager::StopSeLoop() {
  if (_sePlayer) _sePlayer->StopLoop();
}

void SoundManager::ScaleSeLoops(float share) {
  // Kept even where there is no player yet, for `SetSeVolume` to apply later.
  _loopShare = share;
  if (!_sePlayer) return;
  for (auto& source : _sePlayer->GetAudioSources()) {
    if (source) source->SetVolume(_sePlayer->Volume() * share);
  }
}

void SoundManager::StopSe(const std::string& name) {
  if (_sePlayer) StopSeAsync(name).Forget();
}

void SoundManager::Stop() {
  if (_bgmPlayer) _bgmPlayer->Stop();
  if (_sePlayer) _sePlayer->Stop();
}

void SoundManager::SetBgmVolume(float volume) {
  if (_bgmPlayer) _bgmPlayer->SetVolume(std::clamp(volume, 0.0f, 1.0f) * HighestBgmVolume());
}
void SoundManager::SetSeVolume(float volume) {
  if (!_sePlayer) return;
  _sePlayer->SetVolume(std::clamp(volume, 0.0f, 1.0f) * HighestSeVolume());
  // Works the share into the sources from the new volume: 0.8 with a share of 0.5 makes 0.4.
  ScaleSeLoops(_loopShare);
}
float SoundManager::GetBgmVolume() const { return VolumeShare(_bgmPlayer->Volume(), HighestBgmVolume()); }
float SoundManager::GetSeVolume() const { return VolumeShare(_sePlayer->Volume(), HighestSeVolume()); }

const std::vector<Handle<AudioSource>>& SoundManager::GetSeAudioSources() const { return _sePlayer->GetAudioSources(); }
const std::vector<Handle<AudioSource>>& SoundManager::GetBgmAudioSources() const {
  return _bgmPlayer->GetAudioSources();
}

Task<Ref<AudioClip>> SoundManager::Load(std::string name) { return _loader->LoadAsync<AudioClip>(std::move(name)); }

Task<Ref<AudioClip>> SoundManager::LoadOnceAsync(std::string path) {
  // The path is marked before the wait, so a second request during the loading gets null and plays
  // nothing.
  if (!_loading.insert(path).second) co_return nullptr;
  auto clip = co_await Load(path);
  // For a missing clip the mark stays, and later requests end at the test above.
  if (clip) _loading.erase(path);
  co_return clip;
}

Task<> SoundManager::PlayBgmAsync(std::string name) {
  auto clip = co_await LoadOnceAsync("Sound/Bgm/" + name);
  // Other music, or silence, may have been asked for while this was loading.
  if (clip && name == _currentBgm) _bgmPlayer->PlayLoop(clip, 1);
}

Task<> SoundManager::PlaySeAsync(std::string name, float volumeScale, bool loop) {
  auto clip = co_await LoadOnceAsync("Sound/Se/" + name);
  if (!clip) co_return;
  _playedSe[name] = clip;
  loop ? _sePlayer->PlayLoop(clip, volumeScale) : _sePlayer->PlayOneShot(clip, volumeScale);
}

Task<> SoundManager::StopSeAsync(std::string name) {
  // Goes past the marks of `LoadOnceAsync`, so that a stop isn't lost while another request loads
  // the same clip.
  if (auto clip = co_await Load("Sound/Se/" + name)) _sePlayer->Stop(clip);
}

#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Handle.h"
#include "engine/core/Task.h"

class AudioClip;
class AudioSource;
class BGMPlayer;
class IAssetLoader;
class SoundPlayer;

/// The sounds of the interface, named like their files.
ENUM(SE, se_click, se_close, se_equip, se_select, se_tab, se_title_start, se_chest_open)

/// Plays music and effects by name. A clip is loaded at its first use; one that is missing is not asked for again.
class SoundManager : public Object {
public:
  /// Makes the players, which outlive all scenes. Until then nothing plays; later calls do nothing.
  void Initialize(Ref<IAssetLoader> loader);

  /// Nothing happens where this music was the last one asked for.
  void PlayBGM(const std::string& name);
  void StopBgm();
  bool IsPlayingBGM() const;

  /// The same effect starts at most once in a tenth of a second.
  void PlaySe(const std::string& name, float volumeScale = 1);
  void PlaySe(SE se, float volumeScale = 1) { PlaySe(ToText(se), volumeScale); }
  void PlaySeLoop(const std::string& name, float volumeScale = 1);
  void StopSeLoop();
  /// To this share of the effects' volume, for those that play now. It stays when the player moves the slider.
  void ScaleSeLoops(float share);
  /// Ends the loops of this effect.
  void StopSe(const std::string& name);
  void Stop();

  // From 0 to 1 of the highest volume that the tables allow.
  void SetBgmVolume(float volume);
  void SetSeVolume(float volume);
  float GetBgmVolume() const;
  float GetSeVolume() const;

  const std::vector<Handle<AudioSource>>& GetSeAudioSources() const;
  const std::vector<Handle<AudioSource>>& GetBgmAudioSources() const;
  /// By its whole path; null where there is none.
  Task<Ref<AudioClip>> Load(std::string name);

private:
  /// Null where the clip is missing or another request is loading it.
  Task<Ref<AudioClip>> LoadOnceAsync(std::string path);
  Task<> PlayBgmAsync(std::string name);
  Task<> PlaySeAsync(std::string name, float volumeScale, bool loop);
  Task<> StopSeAsync(std::string name);

  Handle<BGMPlayer> _bgmPlayer;
  Handle<SoundPlayer> _sePlayer;
  Ref<IAssetLoader> _loader;
  std::string _currentBgm;
  float _loopShare = 1;
  std::unordered_set<std::string> _loading;
  std::unordered_map<std::string, double> _playingSe;         // when each was last started, on the real clock
  std::unordered_map<std::string, Ref<AudioClip>> _playedSe;  // so that the next blow needn't decode its clip again
};

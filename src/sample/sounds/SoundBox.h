#pragma once
#include <map>

#include "framework/sound/BGMPlayer.h"

struct VolumeSaveData;

/// Plays the sounds and the music of the sample world, as loud as the player has set them. A sound is read when it is
/// first asked for.
class SoundBox : public Component {
public:
  /// By its name in the folder of the sound effects. One that has just begun isn't begun again: fifty swords at once
  /// are noise.
  static void Play(const std::string& sound, float volume = 1);
  static void SetVolumes(const VolumeSaveData& volumes);

protected:
  void Awake() override;

private:
  struct Sound {
    Ref<AudioClip> Clip;  // null until it is read
    double Again = 0;     // when it may play next
  };
  Task<> ReadAsync(std::string name);
  Task<> PlayMusicAsync();

  std::string _music;
  float _pause = 0.07f;  // seconds from one sound to the next of the same name
  FIELDS(_music, _pause)

private:
  std::map<std::string, Sound> _sounds;
  Handle<SoundPlayer> _effectPlayer;
  Handle<BGMPlayer> _musicPlayer;
};

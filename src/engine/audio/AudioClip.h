#pragma once
#include <string>
#include <vector>

#include "engine/core/Task.h"

/// What the device plays, in its own form: several pitches of a short sound, else one, and none where there is no
/// device.
using AudioSamples = std::vector<struct Mix_Chunk*>;

/// A sound in memory. As long as somebody holds it, there is one object of each name, so that clips can be compared.
class AudioClip : public Object {
public:
  /// By its path below the content folder without the ending (.ogg or .wav): "Sound/Se/se_click". Null where there is
  /// no such file or it can't be read.
  static Task<Ref<AudioClip>> LoadAsync(std::string path);
  /// The same from the content of such a file.
  static Task<Ref<AudioClip>> DecodeAsync(std::string name, std::string content);
  ~AudioClip() override;

  const std::string& Name() const { return _name; }

private:
  friend class Audio;
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  explicit AudioClip(std::string name) : _name(std::move(name)) {}

  std::string _name;
  AudioSamples _samples;
  Completion<bool> _decoded;  // whether it can be played
};

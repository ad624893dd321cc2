#pragma once
#include <string>

#include "engine/core/Task.h"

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
  struct Mix_Chunk* _samples = nullptr;  // in the device's own form; none where there is no device
  Completion<bool> _decoded;             // whether it can be played
};

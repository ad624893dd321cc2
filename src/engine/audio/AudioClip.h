#pragma once
#include <memory>
#include <string>

#include "engine/core/Task.h"

struct SoundFile;

/// A sound in memory. As long as somebody holds it, there is one object of each name, so that clips can be compared.
class AudioClip : public Object {
public:
  /// By its path below the content folder without the ending (.ogg or .wav): "Sound/Se/se_click". Null where there is
  /// no such file or it can't be read.
  static Ref<AudioClip> Load(const std::string& path);
  /// The same from the content of such a file.
  static Ref<AudioClip> Read(const std::string& name, std::string content);
  ~AudioClip() override;

  const std::string& Name() const { return _name; }

private:
  friend class Audio;
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  explicit AudioClip(std::string name) : _name(std::move(name)) {}

  std::string _name;
  std::shared_ptr<const SoundFile> _sound;  // null where nobody listens
  uint32_t _starts = 0;
};

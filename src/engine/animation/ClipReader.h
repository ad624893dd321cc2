#pragma once
#include "engine/animation/AnimationClip.h"

struct ContentElement;

/// Makes a clip from the text form that AnimationClip.h describes.
class ClipReader {
public:
  /// All clips of a file; none, with a report, where it is missing.
  static std::vector<Ref<AnimationClip>> ReadFile(const std::string& path);

private:
  Ref<AnimationClip> Read(const ContentElement& element);
  void ReadEvent(const ContentElement& element);
  void ReadTracks(const ContentElement& element);
  void ReadTrack(const ContentElement& element, ClipTrack track, std::string_view keys, void* field);
  void MakeCurves();

  Ref<AnimationClip> _clip = New<AnimationClip>();
  std::vector<std::vector<ClipKey>> _keys;  // of each track: curves depend on the clip's length
};

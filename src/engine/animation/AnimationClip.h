#pragma once
#include "engine/animation/AnimationEvent.h"
#include "engine/animation/ClipTrack.h"
#include "engine/core/Asset.h"

/// A movement: what changes over its length, and what it calls on the way. Clips are written as XML, several in a file:
///
///   <Clips>
///     <Clip name="Open" length="0.4">
///       <Node path="panel" scale="0: 0.8 | 0.25: 1 OutBack" active="0: true"/>
///       <Image path="panel/light" alpha="0: 0 | 0.4: 1 Linear" color="0: #FFF3DA"/>
///       <Event at="0.1" call="PlaySound" text="se_open"/>
///     </Clip>
///   </Clips>
///
/// An element names a component class, or `Node`, and the node that has it: below the animated one by its path, or by
/// its name alone, however deep it stands; the animated node itself without `path`. An attribute is a field and its
/// keys, "second: value easing", between bars. Without an easing the value follows a smooth curve through its keys;
/// `Linear`, `OutBack` and all the others lead from the key before to this one; `Step` holds that key until this one,
/// as texts, flags and whole numbers always do.
/// A node has `position`, `rotation`, `scale` and `active`, and relative to how it stands without animation `move`,
/// `turn` and `stretch`.
/// `loop="true"` makes the clip start anew at its end. Its length is that of its last key unless it is given.
/// An event has an `int`, a `float` and a `text`; who answers it is told in AnimationReceiver.h.
///
/// What is wrong is reported with file, line and element; the rest loads.
class AnimationClip : public Object {
public:
  /// "Animation/popup/Open" is the clip Open of the file Animation/popup.xml in the content folder. Null, with a
  /// report, where there is none. A file is read once.
  static Ref<AnimationClip> Load(const std::string& path);
  /// Forgets all that was read; those who hold a clip keep it.
  static void ClearCache();

  const std::string& Name() const { return _name; }
  const std::string& Path() const { return _path; }
  float Length() const { return _length; }
  bool IsLoop() const { return _isLoop; }
  /// In the order of their times.
  const std::vector<AnimationEvent>& Events() const { return _events; }
  const std::vector<ClipTrack>& Tracks() const { return _tracks; }

  /// The moment of the clip that it shows when it has run for this long, or for less than nothing.
  float MomentAt(double seconds) const;

private:
  friend class ClipReader;
  std::string _name, _path;
  float _length = 0;
  bool _isLoop = false;
  std::vector<ClipTrack> _tracks;
  std::vector<AnimationEvent> _events;
};

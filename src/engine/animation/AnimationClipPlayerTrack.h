#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Vector.h"

/// Ties the movement of a clip player to a timeline: each stretch of the track runs through it once, from its start to
/// its end. Whoever runs the timeline sets its time:
///
///   auto play = [track](float part) { track->SetTime(part * track->Length()); };
///   Tween(this, track->Length(), play).Ease(Easing::Linear);
class AnimationClipPlayerTrack : public Component {
  Handle<AnimationClipPlayer> _player;
  std::vector<Vec2> _clips;  // start and length in seconds, one after the other
  FIELDS(_player, _clips)

public:
  /// When the last stretch ends.
  float Length() const { return _clips.empty() ? 0 : _clips.back().x + _clips.back().y; }
  /// Between two stretches the player stays as it is.
  void SetTime(float seconds);
};

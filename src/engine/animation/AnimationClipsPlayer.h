#pragma once
#include <optional>

#include "engine/animation/Animations.h"
#include "engine/animation/ClipGraph.h"

/// Plays several clips in turn, each from its start to its end. Until the first one plays, it changes nothing.
class AnimationClipsPlayer : public AnimatedComponent {
  std::vector<Asset<AnimationClip>> _animationClips;
  FIELDS(_animationClips)

public:
  const std::vector<Asset<AnimationClip>>& Clips() const { return _animationClips; }
  int32_t ClipCount() const { return int32_t(_animationClips.size()); }

  /// The task ends with the clip. An index outside the list means the nearest one.
  Task<> PlayAsync(int32_t index);
  void Stop();  ///< Back to the start of the present clip; the pose stays.
  float GetNormalizedTime(int32_t index);

private:
  bool Animate() override;
  ClipGraph& Graph();

  std::optional<ClipGraph> _graph;
  int32_t _currentIndex = -1;
};

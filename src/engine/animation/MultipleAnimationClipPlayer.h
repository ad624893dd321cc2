#pragma once
#include "engine/animation/AnimationClipPlayerBase.h"

/// Plays one of several clips, the first one until another is chosen.
class MultipleAnimationClipPlayer : public AnimationClipPlayerBase {
  std::vector<Asset<AnimationClip>> _animationClips;
  FIELDS(_animationClips)

public:
  using AnimationClipPlayerBase::Play;
  using AnimationClipPlayerBase::PlayAsync;
  using AnimationClipPlayerBase::SetNormalizedTime;

  const std::vector<Asset<AnimationClip>>& Clips() const { return _animationClips; }

  /// Shows this clip's start, paused. An index outside the list means the nearest one.
  void SetClipIndex(int32_t index);
  void Play(int32_t index);
  Task<> PlayAsync(int32_t index);
  /// Poses at this part of the clip, which may lie beyond 0 and 1, and pauses it.
  void SetNormalizedTime(int32_t index, float time);
  void SetNormalizedTime(float time) override;

protected:
  std::vector<Ref<AnimationClip>> ClipsToPlay() override;
  ClipNode& Current() override;

private:
  int32_t _currentIndex = -1;
};

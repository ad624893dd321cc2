/*
 * Supplies the single clip that the base class plays, and decides at the start whether it runs.
 */
#pragma once
#include "engine/animation/AnimationClipPlayerBase.h"

/// Plays one clip: `<AnimationClipPlayer animationClip="Animation/popup/Open"/>`.
class AnimationClipPlayer : public AnimationClipPlayerBase {
  Asset<AnimationClip> _animationClip;
  bool _playAutomatically = false;
  FIELDS(_animationClip, _playAutomatically)

public:
  Ref<AnimationClip> Clip() const { return _animationClip; }

protected:
  std::vector<Ref<AnimationClip>> ClipsToPlay() override { return {_animationClip}; }
  // Without automatic play, asking for the graph still builds it and poses the first frame.
  void Start() override { _playAutomatically ? Play() : void(Graph()); }
};

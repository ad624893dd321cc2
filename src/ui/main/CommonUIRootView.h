#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"

/// The root of a scene's interface, which may come and go with a clip: forwards it leaves.
class CommonUIRootView : public Component {
  Maybe<AnimationClipPlayer> _animationPlayer;
  FIELDS(_animationPlayer)

public:
  const Handle<AnimationClipPlayer>& Animation() const { return _animationPlayer; }
  Task<> EnterAsync() {
    if (_animationPlayer) co_await _animationPlayer->PlayBackAsync();
  }
  Task<> LeaveAsync() {
    if (_animationPlayer) co_await _animationPlayer->PlayAsync();
  }
};

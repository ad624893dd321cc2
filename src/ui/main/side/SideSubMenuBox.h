#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"

class SideButton;

/// A box of further buttons, which closes when one of them is used. Its mark shows while any of them has a badge.
class SideSubMenuBox : public Component {
public:
  Task<> InitializeAsync();
  // Wishes that come while it moves are dropped.
  Task<> ShowAsync();
  Task<> HideAsync();
  bool IsShow() const { return _isShow; }
  void Check();

private:
  std::vector<Handle<SideButton>> _buttons;
  Subscriptions _dispose;
  bool _isShow = false, _isAnimaiton = false;

  Handle<AnimationClipPlayer> _animation;
  Handle<Button> _closeButton;
  Maybe<Node> _newRoot;
  FIELDS(_animation, _closeButton, _newRoot)
};

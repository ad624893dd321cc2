#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"

/// A box that slides in at the side of the screen. While it is open, the back key presses its close button.
class SlidingBox : public Component {
public:
  // Wishes that come while it slides are dropped.
  Task<> ShowAsync();
  Task<> HideAsync();
  bool IsShow() const { return _isShow; }

protected:
  /// Out of sight at once.
  void PutAway();
  /// Marks the button that opens the box, if it has a mark.
  void ShowMark(bool shows);

  Handle<Button> _closeButton;
  Maybe<Node> _newRoot;

private:
  bool _isShow = false, _isSliding = false;

  Handle<AnimationClipPlayer> _animation;
  FIELDS(_animation, _closeButton, _newRoot)
};

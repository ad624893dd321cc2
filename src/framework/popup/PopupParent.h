#pragma once
#include <string>
#include <vector>

#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupAnimationBase.h"

/// The frame of one window: ground and head, a row of buttons below, the dark over all that lies behind. It is as large
/// as the window that stands in it.
class PopupParent : public Component {
public:
  Box& ContentsRoot() const { return *_contentsRoot; }
  Box& BottomButtomContainer() const { return *_bottomButtonContainer; }
  Node& HeaderRoot() const { return *_headerRoot; }
  Text& Title() const { return *_title; }
  /// Covers the screen around the window.
  Handle<Button> OutsideButton() const { return _outsideButton; }

  /// The one that stands for its movement; the frame itself plays all of them.
  Handle<PopupAnimationBase> Animation() const { return _animation; }

  void ShowPopupFrame() { _frameBg->SetEnabled(true); }
  void HidePopupFrame() { _frameBg->SetEnabled(false); }
  /// For a window without the frame's ground: it may place itself anywhere on the screen, or fill it.
  void GiveWholeScreen();

  /// A button has come to the bottom: the row shows, and all in it get narrow enough to stand side by side.
  void FitBottomButtons();
  /// Also those that come later.
  void HideBottomButtons();
  /// The cross in the corner of the head does what a touch outside does. It shows only where there is a head, and no
  /// button at the bottom that closes the window plainly enough.
  void OfferCloseButton(bool offer);

  void ShowBlackMask();
  void HideBlackMask();
  Task<> ShowAnimationAsync() { return PlayAnimations(true); }
  Task<> HideAnimationAsync() { return PlayAnimations(false); }
  FIELDS(_contentsRoot, _animation, _animations, _bottomButtonContainer, _headerRoot, _outsideButton, _closeButton,
         _blackMask, _frameBg, _title)

protected:
  void Awake() override;

private:
  Task<> PlayAnimations(bool isShow);

  Handle<Box> _contentsRoot, _bottomButtonContainer;
  Maybe<PopupAnimationBase> _animation;
  std::vector<Handle<PopupAnimationBase>> _animations;
  Handle<Node> _headerRoot;
  Handle<Button> _outsideButton, _closeButton;
  Handle<CanvasGroup> _blackMask;
  Handle<Image> _frameBg;
  Handle<Text> _title;
  bool _hidesButtons = false;
};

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
  Box& BottomButtonContainer() const { return *_bottomButtonContainer; }
  Node& HeaderRoot() const { return *_headerRoot; }
  Text& Title() const { return *_title; }
  /// Covers the screen around the window.
  Handle<Button> OutsideButton() const { return _outsideButton; }

  void ShowPopupFrame();
  /// Ground and head go, and the window gets the whole screen for itself.
  void HidePopupFrame();
  /// In the corner of the head; it does what a touch outside does.
  void ShowCloseButton(bool show) { _closeButton->GetNode().SetActive(show); }

  void ShowBlackMask();
  void HideBlackMask();
  Task<> ShowAnimationAsync() { return PlayAnimations(true); }
  Task<> HideAnimationAsync() { return PlayAnimations(false); }
  FIELDS(_contentsRoot, _animations, _bottomButtonContainer, _headerRoot, _outsideButton, _closeButton, _blackMask,
         _frameBg, _title)

protected:
  void Awake() override;

private:
  Task<> PlayAnimations(bool isShow);

  Handle<Box> _contentsRoot, _bottomButtonContainer;
  std::vector<Handle<PopupAnimationBase>> _animations;
  Handle<Node> _headerRoot;
  Handle<Button> _outsideButton, _closeButton;
  Handle<CanvasGroup> _blackMask;
  Handle<Image> _frameBg;
  Handle<Text> _title;
};

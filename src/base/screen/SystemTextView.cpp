/*
 * Runs one message box in two modes: ordinary messages, which a timer takes down, and tutorial
 * messages, which turn the ordinary ones away until they are cleared. Every fade of the box goes
 * through `_tw`, so a new one ends the one before.
 */
#include "base/screen/SystemTextView.h"

#include "base/screen/UIExtension.h"
#include "engine/core/Waits.h"
#include "engine/scene/NodeTweens.h"
#include "engine/ui/InterfaceTweens.h"

Task<> SystemTextView::ShowTextAsync(std::string text, float showTime, E_FrameColor color) {
  if (_isTutorialMode) co_return;
  // Needed for an inactive node: `Fade` ends the old fade by itself, but the branch that only sets
  // the alpha doesn't.
  if (_tw) _tw->Kill();
  UIExtension::Set(_text, std::move(text));
  SetColor(color);
  PopIn();
  if (GetNode().IsActive()) {
    Animation(showTime);
  } else {
    _root->SetAlpha(0);
    _isShow = false;
  }
}

Task<> SystemTextView::ShowTextAsync(E_Localize localize, float showTime, E_FrameColor color) {
  return ShowTextAsync(Localize::Get(localize), showTime, color);
}

void SystemTextView::HideText(E_Localize localize) {
  // Compared by the text on display, so a message that has replaced this one stays up.
  if (!_isShow || _text->GetText() != Localize::Get(localize)) return;
  _dispose.Dispose();
  Fade(0, 0.2f);
  _isShow = false;
}

Task<> SystemTextView::ShowTutorialMessage(E_Localize localize, bool blink) {
  _dispose.Dispose();  // the timer of the message before would hide this one
  _isShow = false;
  _isTutorialMode = true;
  ResetFrame();
  UIExtension::Set(_text, localize);
  StopBlinking();
  if (blink) FadeTo(_text, 0.25f, 0.5f).Ease(Easing::Linear).Loop(-1, true).On(_clock);
  _root->SetAlpha(0);
  PopIn();
  Fade(1, 0.2f);
  co_return;
}

Task<> SystemTextView::ClearTutorialMessage() {
  constexpr float seconds = 0.3f;
  // Ends the mode before the fade, so an ordinary message may take the box over within these 0.3
  // seconds.
  _isTutorialMode = false;
  StopBlinking();
  Fade(0, seconds);
  co_await Delay(seconds, _clock);  // not the fade itself, which the next message may end
}

void SystemTextView::SetColor(E_FrameColor color) {
  _frame->SetSprite(color == E_FrameColor::Orange ? _orange : color == E_FrameColor::Red ? _red : _blue);
}

void SystemTextView::Animation(float time) {
  _isShow = true;
  _root->SetAlpha(0);
  Fade(1, 0.2f);
  _dispose = Timer(time, _clock).Subscribe(this, [this] {
    Fade(0, 0.2f);
    _isShow = false;
  });
}

void SystemTextView::PopIn() {
  Node& box = _root->GetNode();
  // Only the height is squeezed, to 0.7, and bounces back to 1.
  box.SetLocalScale({1, 0.7f, 1});
  ScaleAxisTo(&box, 1, 1, 0.25f).Ease(Easing::OutBounce).On(_clock);
}

void SystemTextView::Fade(float alpha, float seconds) {
  if (_tw) _tw->Kill();
  _tw = FadeTo(_root, alpha, seconds).On(_clock);
}

void SystemTextView::StopBlinking() {
  Tween::KillAll(_text.get());
  // The blink may have ended at any alpha.
  _text->SetColor(Color());
}

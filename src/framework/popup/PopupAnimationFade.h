/*
 * Drives a CanvasGroup's alpha between 0 and 1 on the real clock, with separate motions for
 * showing and hiding.
 */
#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/popup/PopupAnimationBase.h"

/// Fades a group in and out.
class PopupAnimationFade : public PopupAnimationBase {
public:
  Task<> PlayAnimation(bool isShow) override {
    const PopupMotion& motion = isShow ? _showMotion : _hideMotion;
    float from = isShow ? 0 : 1;
    // The starting alpha is set at once, whatever an earlier movement left behind.
    _canvasGroup->SetAlpha(from);
    // The factor is 1 when showing and -1 when hiding: at t = 0.25 alpha is 0.25 or 0.75.
    return Tween(this, motion.Duration, [=, this](float t) { _canvasGroup->SetAlpha(from + (1 - 2 * from) * t); })
        .Ease(motion.TweenEaseType)
        .On(Clock::Real)
        .End();
  }
  FIELDS(_showMotion, _hideMotion, _canvasGroup)

private:
  PopupMotion _showMotion, _hideMotion;
  Handle<CanvasGroup> _canvasGroup;
};

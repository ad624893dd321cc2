#pragma once
#include "engine/scene/NodeTweens.h"
#include "framework/popup/PopupAnimationBase.h"

/// Lets its node grow from a smaller size, and shrink to it again.
class PopupAnimationScale : public PopupAnimationBase {
public:
  Task<> PlayAnimation(bool isShow) override {
    const PopupMotion& motion = isShow ? _showMotion : _hideMotion;
    GetNode().SetLocalScale(isShow ? _smallScale : 1);
    return ScaleTo(&GetNode(), isShow ? 1 : _smallScale, motion.Duration)
        .Ease(motion.TweenEaseType)
        .On(Clock::Real)
        .End();
  }
  FIELDS(_showMotion, _hideMotion, _smallScale)

private:
  PopupMotion _showMotion, _hideMotion;
  float _smallScale = 0.8f;
};

#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/Box.h"
#include "engine/ui/widgets/RawImage.h"
#include "framework/fader/IScreenFader.h"

/// Covers the screen with its own last picture, then opens that from the middle.
class CaptureScreenFader : public Component, public IScreenFader {
public:
  Task<> FadeIn(std::optional<float> seconds = {}) override;
  Task<> FadeOut(std::optional<float> seconds = {}) override;
  void FadeInImmediate() override;
  void FadeOutImmediate() override;
  FIELDS(_transitionEffect, _hole, _rawImage, _loadingIcon)

private:
  /// 1: all of the picture shows, 0: nothing.
  void SetFactor(float factor);
  void Uncover();

  Handle<Node> _transitionEffect;  // holds the picture and the hole in it
  Handle<Box> _hole;
  Handle<RawImage> _rawImage;
  Handle<Node> _loadingIcon;
  float _factor = 0;
  std::optional<Tween> _fadeTweener;
};

/*
 * Lays a still picture of the screen over the scene and opens a growing hole in it. `FadeIn` sets
 * the factor to 1, which closes the hole, and `FadeOut` runs it down to 0 and then clears the
 * picture away.
 */
#include "framework/fader/CaptureScreenFader.h"

#include "engine/core/Waits.h"
#include "engine/render/components/RenderWorld.h"

namespace {
constexpr float defaultSeconds = 0.2f;
}

// The time is ignored, as the picture covers the screen in one step.
Task<> CaptureScreenFader::FadeIn(std::optional<float>) {
  SetFactor(0);
  co_await EndOfFrame();
  if (Gpu::IsOpen()) _rawImage->SetTexture(RenderWorld::CaptureTarget()->SharedPicture(), true);
  _transitionEffect->SetActive(true);
  _loadingIcon->SetActive(true);
  SetFactor(1);
}

Task<> CaptureScreenFader::FadeOut(std::optional<float> seconds) {
  _loadingIcon->SetActive(false);
  _fadeTweener = Tween::To(
      this, [this] { return _factor; }, 0.0f, seconds.value_or(defaultSeconds),
      [this](float factor) { SetFactor(factor); });
  co_await *_fadeTweener;
  Uncover();
}

void CaptureScreenFader::FadeInImmediate() {
  if (_fadeTweener) _fadeTweener->Kill();
  FadeIn().Forget();
}

void CaptureScreenFader::FadeOutImmediate() {
  if (_fadeTweener) _fadeTweener->Kill();
  Uncover();
}

void CaptureScreenFader::SetFactor(float factor) {
  _factor = factor;
  // At factor 0 the hole is as wide as the picture's diagonal, so that it reaches the corners: a
  // box of 1920 by 1080 gives about 2203.
  _hole->SetSize(Vec2((1 - factor) * glm::length(_rawImage->GetBox().Size())));
}

void CaptureScreenFader::Uncover() {
  _transitionEffect->SetActive(false);
  _loadingIcon->SetActive(false);
  _rawImage->SetTexture(nullptr);
}

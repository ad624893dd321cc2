/*
 * Fades a canvas group in and out and decides what stands on it. `FadeIn` and `FadeOut` share
 * `_isFadeIn`, the state that was asked for last, and `_fades`, which numbers the fades so that
 * only the newest moves the alpha. So one may begin while the other still runs.
 */
#include "framework/fader/ScreenFader.h"

#include "engine/core/Tween.h"
#include "engine/ui/input/LateTaps.h"
#include "framework/GameServices.h"

namespace {
constexpr double tipSeconds = 5;
constexpr int32_t rankersFromStage = 15;
}  // namespace

Task<> ScreenFader::FadeIn(std::optional<float> seconds) {
  // The flag is set before the first wait, so a second call returns at once even while the first
  // is still fading.
  if (std::exchange(_isFadeIn, true)) co_return;
  _canvasGroup->GetNode().SetActive(true);
  _rankerView->SetActive(false);
  if (ShowsRankers()) GameServices::Current().ShowTopRankers(_rankerView);
  co_await Fade(1, seconds);
}

Task<> ScreenFader::FadeOut(std::optional<float> seconds) {
  _isFadeIn = false;
  LateTaps::Uncover();
  _canvasGroup->GetNode().SetActive(true);
  co_await Fade(0, seconds);
  if (_isFadeIn) co_return;  // covered again meanwhile
  _canvasGroup->GetNode().SetActive(false);
  _rankerView->SetActive(false);
}

/// An older fade runs out without effect, so that whoever awaits it goes on.
Task<> ScreenFader::Fade(float alpha, std::optional<float> seconds) {
  int32_t fade = ++_fades;
  // Starting from the present alpha avoids a jump when the direction turns midway: from 0.4 to 0,
  // a `t` of 0.5 gives 0.2.
  float from = _canvasGroup->Alpha();
  return Tween(this, seconds.value_or(_defaultDuration),
               [=, this](float t) {
                 if (fade == _fades) _canvasGroup->SetAlpha(from + (alpha - from) * t);
               })
      .On(Clock::Real)
      .End();
}

bool ScreenFader::ShowsRankers() const {
  auto& services = GameServices::Current();
  // This reads the tip that was shown last, so a new tip must be set before `FadeIn` to count
  // here.
  return services.IsShowTopRankers() && _tipview->CurrentTipType() != "GameOver" &&
         services.BestStageCount() >= services.Setting("ShowFadeInTopRankerStage", rankersFromStage);
}

void ScreenFader::SetTip(const std::string& tipType) {
  if (Time::Now(Clock::Real) - _tipTime < tipSeconds) return;
  _tipview->Show(tipType);
  // Only a tip that is shown restarts the wait; calls that are dropped don't prolong it.
  _tipTime = Time::Now(Clock::Real);
}

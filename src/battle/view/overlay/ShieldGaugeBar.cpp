/*
 * Eases the shield's value and fades a glow in a loop. `_glowing` holds the running tween, so a
 * repeated show starts no second one.
 */
#include "battle/view/overlay/ShieldGaugeBar.h"

void ShieldGaugeBar::Initialize() {
  _gauge->SetImmediateValue(1);
  HideGrowAnimation();
}

void ShieldGaugeBar::UpdateGauge(float rate) {
  _gauge->SetValue(rate);
  if (rate <= 0) HideGrowAnimation();
}

Task<> ShieldGaugeBar::UpdateGaugeAsync(float rate) {
  UpdateGauge(rate);
  co_await _gauge->OnComplete().First();
}

void ShieldGaugeBar::ShowGrowAnimation() {
  if (_glowing) return;
  _grow->SetAlpha(1);
  _glowing = Tween(this, 0.3f, [this](float faded) { _grow->SetAlpha(1 - faded); }).Loop(-1, true);
}

void ShieldGaugeBar::HideGrowAnimation() {
  // Emptying `_glowing` lets the glow start again later; the kill comes before the alpha is
  // cleared.
  if (auto glowing = std::exchange(_glowing, std::nullopt)) glowing->Kill();
  _grow->SetAlpha(0);
}

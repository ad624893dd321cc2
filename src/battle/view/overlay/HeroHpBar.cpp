/*
 * Adds a fixed colour and charge bars to the basic gauge. `_subBar` stays inactive and is copied
 * under `_subRoot` for each request; `Leave` destroys those copies, so handles from `GetSubBar`
 * must not be used after it.
 */
#include "battle/view/overlay/HeroHpBar.h"

void HeroSubGaugeBar::SetSubGauge(float value) {
  // A value of 0 empties the bar but leaves it visible; hiding it takes `HideSubGuage`.
  if (value > 0) _subGauge->GetNode().SetActive(true);
  _subGauge->SetValue(value);
  _subGagueReadyMark->SetActive(value >= 1);
}

void HeroSubGaugeBar::SetColor(Color color) {
  if (_fill) _fill->SetColor(color);
}

void HeroSubGaugeBar::SetReadyText(std::string readyText) {
  if (_subGagueReadyText) _subGagueReadyText->SetText(std::move(readyText));
}

void HeroHpBar::Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) {
  HpGaugeBar::Initialize(owner, isFloatingElement, smoothMove);
  _fill->SetColor(Palette::Health);
  _subBar->GetNode().SetActive(false);
}

void HeroHpBar::Leave() {
  HpGaugeBar::Leave();
  _subRoot->DestroyChildren();
  if (_dashView) _dashView->Hide();
}

Handle<HeroSubGaugeBar> HeroHpBar::GetSubBar() {
  auto bar = _subBar->GetNode().CopyTo(*_subRoot);
  bar->SetActive(true);
  return bar->Get<HeroSubGaugeBar>();
}

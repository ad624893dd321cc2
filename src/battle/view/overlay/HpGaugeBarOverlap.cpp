/*
 * Two ways to show health in layers. The first gives each layer a slider and drains them in a
 * routine, which a newer value stops. The second computes one layer's fill from the rate and tells
 * the layers apart by colour.
 */
#include "battle/view/overlay/HpGaugeBarOverlap.h"

namespace {
std::string LayerCountText(int32_t layers) { return layers < 2 ? "" : "x" + std::to_string(layers); }
}  // namespace

float HpGaugeBarOverlap::ShareOfLayer(int32_t layer, float rate) const {
  auto count = float(_gauges.Count());
  // With 4 layers and a rate of 0.6, layers 0 and 1 are full, layer 2 holds (0.6 - 0.5) / 0.25 =
  // 0.4, and layer 3 is empty.
  return std::clamp((rate - float(layer) / count) / (1 / count), 0.0f, 1.0f);
}

void HpGaugeBarOverlap::SetHp(float rate) {
  StopRoutines();
  for (int32_t layer = 0; layer < _gauges.Count(); ++layer) {
    _gauges[size_t(layer)]->SetImmediateValue(ShareOfLayer(layer, rate));
  }
  _currentCount->SetText(LayerCountText(ToInt32(rate / (1 / float(_gauges.Count())))));
}

void HpGaugeBarOverlap::EaseTo(float rate) {
  if (!IsActive()) return SetHp(rate);
  StopRoutines();
  StartRoutine(Drain(rate));
}

Routine HpGaugeBarOverlap::Drain(float rate) {
  for (int32_t layer = _gauges.Count() - 1; layer >= 0; --layer) {
    auto gauge = _gauges[size_t(layer)];
    float share = ShareOfLayer(layer, rate);
    // Read before `SetValue`, as it compares with what was shown so far. The routine waits just
    // for layers that run dry now.
    bool empties = share == 0 && gauge->Value() > 0;
    gauge->SetValue(share);
    if (!empties) continue;
    co_await gauge->OnComplete().First();
    _currentCount->SetText(LayerCountText(layer));
  }
}

void HpGaugeBarOverlap2::SetDivisionCount(int32_t count) {
  _divisionCount = std::max(count, 1);
  SetHp(1);
}

void HpGaugeBarOverlap2::UpdateView(float rate, bool animate) {
  float scaled = rate / (1 / float(_divisionCount));
  float fill = std::fmod(scaled, 1.0f);
  int32_t full = std::max(ToInt32(scaled), 0);

  _foreSlider->SetValue(fill);
  _foreImage->SetColor(ColorOfLayer(full));
  _backImage->SetColor(full == 0 ? Color{0, 0, 0, 0} : ColorOfLayer(full - 1));
  // `_oldRate` is the fill within a layer. A fall from 7.1 layers to 6.9 raises it from 0.1 to
  // 0.9, so the trace jumps there.
  if (animate && _oldRate >= fill) {
    _traceGauge->SetValue(fill);
  } else {
    _traceGauge->SetImmediateValue(fill);
  }
  _oldRate = fill;
  _currentCount->SetText(LayerCountText(full));
}

Color HpGaugeBarOverlap2::ColorOfLayer(int32_t layer) const {
  int32_t count = _colors.Count();
  // Past the list the colours repeat without the first: of 4 colours, layer 4 takes index 1 and
  // layer 7 again 1. A single colour would make the divisor 0.
  return _colors[size_t(layer < count ? layer : (layer - count) % (count - 1) + 1)];
}

#pragma once
#include "battle/view/overlay/HpGaugeBar.h"
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/EaseSlider.h"

/// Health in layers with a slider each. They drain from the top, one after the other.
class HpGaugeBarOverlap : public HpGaugeBar {
public:
  void HideInfoText() override { _currentCount->GetNode().SetActive(false); }
  void SetHp(float rate) override;

  FIELDS(_gauges, _currentCount)

protected:
  void EaseTo(float rate) override;

private:
  float ShareOfLayer(int32_t layer, float rate) const;
  Routine Drain(float rate);

  List<Handle<EaseSlider>> _gauges;  // the bottom layer first
  Handle<Text> _currentCount;
};

/// Health in any number of layers on one bar: the top layer lies over the colour of the next, and a trace lags behind.
class HpGaugeBarOverlap2 : public HpGaugeBar {
public:
  void HideInfoText() override { _currentCount->GetNode().SetActive(false); }
  void SetHp(float rate) override { UpdateView(rate, false); }
  /// Shows full health, until the next update.
  void SetDivisionCount(int32_t count);

  FIELDS(_traceGauge, _foreSlider, _foreImage, _backImage, _colors, _currentCount)

protected:
  void EaseTo(float rate) override { UpdateView(rate, true); }

private:
  void UpdateView(float rate, bool animate);
  Color ColorOfLayer(int32_t layer) const;

  Handle<EaseSlider> _traceGauge;
  Handle<Slider> _foreSlider;
  Handle<Image> _foreImage, _backImage;
  List<Color> _colors;  // two at least; the first is the bottom layer's alone
  Handle<Text> _currentCount;

  float _oldRate = 1;
  int32_t _divisionCount = 10;
};

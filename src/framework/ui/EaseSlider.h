#pragma once
#include "engine/ui/widgets/Slider.h"
#include "framework/ui/EaseValueViewBase.h"

/// A gauge that glides: <Gauge id="hp"><EaseSlider/></Gauge>.
class EaseSlider : public EaseValueViewBase {
protected:
  void Show(float value) override { Get<Slider>()->SetValue(value); }
};

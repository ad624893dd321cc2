#pragma once
#include "engine/ui/widgets/Slider.h"
#include "framework/ui/values/EaseValueViewBase.h"

/// A slider that glides: <ProgressBar id="hp"><EaseSlider/></ProgressBar>.
class EaseSlider : public EaseValueViewBase {
  Maybe<Slider> _slider;  // that of its node, unless set
  FIELDS(_slider)

protected:
  void Show(double value) override { (_slider ? _slider : Get<Slider>())->SetValue(float(value)); }
};

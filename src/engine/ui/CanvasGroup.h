#pragma once
#include <algorithm>

#include "engine/ui/Element.h"

/// Fades a node with all below it, and switches touches off for them. At alpha 0 touches go through to what lies below;
/// anything above leaves them alone.
class CanvasGroup : public Element {
public:
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha) {
    if (alpha != std::exchange(_alpha, alpha)) Redraw();
  }
  void SetTouchable(bool touchable) { _touchable = touchable; }

  void Affect(Inherited& inherited) const override {
    inherited.Alpha *= std::clamp(_alpha, 0.0f, 1.0f);  // easings may carry it beyond both ends
    inherited.Touchable &= _touchable;
  }
  FIELDS(_alpha, _touchable)

protected:
  void OnFieldsSet() override { Redraw(); }

private:
  float _alpha = 1;
  bool _touchable = true;
};

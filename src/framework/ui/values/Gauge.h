#pragma once
#include "engine/ui/Box.h"
#include "framework/ui/values/EaseValueViewBase.h"

/// A bar that glides by its width, so that its ends keep their shape: 1 fills the container, more reaches beyond it.
/// The prefab is <GaugeBar/>.
class Gauge : public EaseValueViewBase {
public:
  /// Shows a value at once. It is a share of the whole, whatever the bounds are.
  void Initialize(float minValue, float maxValue, float initialValue) { SetImmediateValue(initialValue); }
  void Initialize(float maxValue) { SetImmediateValue(0); }

  /// Stays at the bar's right edge. Made at the first call where the prefab has none.
  Handle<Box> FocusTransform();
  FIELDS(_container, _bar, _focus, _startToBorderSpace, _paddingX)

protected:
  void Show(double value) override;
  void LateUpdate() override;

private:
  float StartBorderSize() const;
  float RightEdge(float value) const;

  Handle<Box> _container;
  Handle<Box> _bar;  // hangs on the container's left edge
  Maybe<Box> _focus;
  bool _startToBorderSpace = true;  // the least bar is as wide as both its ends
  float _paddingX = 0;
  float _shownIn = 0;  // the container's width then
};

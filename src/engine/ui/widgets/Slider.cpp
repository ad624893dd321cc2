/*
 * Keeps a number within bounds and shows its share of the range by a fill and a handle. Follow
 * turns the pointer's place into a value and hands it to SetValue, so dragged values are rounded
 * and bounded like those set by code.
 */
#include "engine/ui/widgets/Slider.h"

#include <algorithm>
#include <cmath>

void Slider::SetValue(float value, bool notify) {
  if (std::isnan(value)) value = _minimum;
  if (_wholeNumbers) value = std::nearbyint(value);
  // If the bounds are crossed the minimum wins, where std::clamp would be undefined.
  value = std::max(_minimum, std::min(value, _maximum));
  if (value == _value) return;
  _value = value;
  Show();
  if (notify) _subjectChange.Send(value);
}

void Slider::SetRange(float minimum, float maximum) {
  _minimum = minimum;
  _maximum = maximum;
  SetValue(_value);
  // The share can change while the value doesn't: 5 is half of 0 to 10 but a quarter of 0 to 20.
  Show();
}

void Slider::SetWholeNumbers(bool whole) {
  _wholeNumbers = whole;
  SetValue(_value);
}

float Slider::Share() const {
  return _maximum > _minimum ? std::clamp((_value - _minimum) / (_maximum - _minimum), 0.0f, 1.0f) : 0;
}

void Slider::Follow(const PointerEvent& event) {
  if (!IsControl()) return;
  Rect area = GetBox().Area();
  float share = (GetBox().FromScreen(event.Position).x - area.Min.x) / area.Size.x;
  SetValue(_minimum + (_maximum - _minimum) * std::clamp(share, 0.0f, 1.0f));
}

void Slider::Show() {
  if (_fill) _fill->SetFillAmount(Share());
  if (_handle) _handle->SetAnchors({{Share(), 0.5f}, {Share(), 0.5f}});
}

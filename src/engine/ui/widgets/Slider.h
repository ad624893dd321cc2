#pragma once
#include "engine/core/Subject.h"
#include "engine/ui/input/PointerHandler.h"
#include "engine/ui/widgets/Image.h"

/// A value between two bounds: a gauge that code fills, or, with a handle, a control that the player drags.
class Slider : public Element, public PointerHandler {
public:
  float Value() const { return _value; }
  /// Kept within the bounds; what is no number counts as the lower one. Tells `OnChange` where asked to.
  void SetValue(float value, bool notify = true);
  void SetRange(float minimum, float maximum);
  void SetWholeNumbers(bool whole);
  /// 0 to 1; 0 where both bounds are equal.
  float Share() const;

  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }
  Observable<float>& OnChange() { return _subjectChange; }

  bool TakesPress() const override { return IsControl(); }
  bool TakesDrag(Vec2 direction) const override { return IsControl(); }
  void OnPointerDown(const PointerEvent& event) override { Follow(event); }
  void OnDragStart(const PointerEvent& event) override { Follow(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }
  FIELDS(_value, _minimum, _maximum, _wholeNumbers, _interactable, _fill, _handle)

protected:
  void OnFieldsSet() override { Show(); }
  void OnResized() override { Show(); }

private:
  bool IsControl() const { return _handle && _interactable; }
  void Follow(const PointerEvent& event);
  void Show();

  float _value = 0, _minimum = 0, _maximum = 1;
  bool _wholeNumbers = false, _interactable = true;
  Maybe<Image> _fill;
  Maybe<Box> _handle;  // moves along the slider's box
  Subject<float> _subjectChange;
};

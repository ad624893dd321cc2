#pragma once
#include "engine/ui/Element.h"

/// As high as told on a screen of the reference size. On a taller one it takes all that is more: for the list of a
/// window, `<TallBox size="fill auto" height="1000">`.
class TallBox : public Element {
public:
  /// What the screen has more than the reference size, in units.
  static float MoreHeight();

  float ContentSize(int axis) override;
  bool MakesNode() const override { return true; }
  FIELDS(_height)

protected:
  void OnEnable() override { GetBox().MarkForLayout(); }

private:
  float _height = 100;
};

#pragma once
#include "engine/core/Subject.h"
#include "engine/ui/Element.h"
#include "engine/ui/lists/ScrollView.h"

/// As high as told on a screen of the reference size. On a taller one it takes all that is more: for the list of a
/// window, `<TallBox size="fill auto" height="1000">`.
///
/// Around a named `list` it ends below a whole row of that. With a `least` height, which needs no name, it is also no
/// higher than the rows need.
class TallBox : public Element {
public:
  /// What the screen has more than the reference size, in units.
  static float MoreHeight();

  float ContentSize(int axis) override;
  bool MakesNode() const override { return true; }
  FIELDS(_height, _least, _list)

protected:
  void OnEnable() override;

private:
  bool IsMoved() const;
  float Fitting(float most) const;

  float _height = 100;
  float _least = 0;
  Maybe<ScrollView> _list;
  float _fitting = 0;  // the height that suits the list
  Subscription _following;
};

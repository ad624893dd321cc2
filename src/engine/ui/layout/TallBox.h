#pragma once
#include "engine/core/Subject.h"
#include "engine/ui/Element.h"

class ScrollView;

/// As high as told on a screen of the reference size. On a taller one it takes all that is more: for the list of a
/// window, `<TallBox size="fill auto" height="1000">`.
///
/// With a `least` height it is no higher than the list inside it needs for its rows.
class TallBox : public Element {
public:
  /// What the screen has more than the reference size, in units.
  static float MoreHeight();

  float ContentSize(int axis) override { return axis == 0 ? -1 : Height(); }
  bool MakesNode() const override { return true; }
  FIELDS(_height, _least)

protected:
  void OnEnable() override;

private:
  float Height() const;

  float _height = 100;
  float _least = 0;
  Handle<ScrollView> _list;  // where it has a say, once it shows
  Subscription _following;
};

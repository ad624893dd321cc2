#pragma once
#include "engine/ui/widgets/Mask.h"

class ScrollView;

/// On a heading inside a list, which then doesn't end right below it.
class Heading : public Component {};

/// The mask of a `ScrollView` on the same node. While that stands where it was opened, the mask ends below a whole row
/// instead of cutting through the next one; what it leaves free below shows again as the player scrolls.
class RowMask : public Mask {
public:
  /// How much of a window so high whole rows fill.
  float WholeRows(float height) const;

  /// How much of a list's window it leaves free now, at the lower end. All shows once the list has moved so far.
  static float FreeBelow(const ScrollView& list);

  void BeginClip(Painter& painter) override;
  bool ShowsChildrenAt(Vec2 point) const override { return Window().Contains(point); }

protected:
  void OnEnable() override { _isNew = true; }

private:
  Rect Window() const;
  float Free() const;
  /// The offset at which the list rests of itself.
  float Start() const;

  bool _isNew = true;
  float _seen = 0;    // the offset at the last drawing
  float _opened = 0;  // the one at which it was opened; where a player had scrolled to before is none
};

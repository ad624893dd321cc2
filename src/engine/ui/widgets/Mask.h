#pragma once
#include "engine/ui/Element.h"

/// Shows the children of its node only inside its box, and only there they are touched.
class Mask : public Element {
public:
  void BeginClip(Painter& painter) override;
  void EndClip(Painter& painter) override;
  bool ShowsChildrenAt(Vec2 point) const override { return GetBox().Area().Contains(point); }
  FIELDS(_radius)

private:
  Corners _radius;
};

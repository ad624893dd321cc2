#pragma once
#include "engine/ui/Element.h"

/// Cuts its box out of all that its later siblings draw: the opening iris in a dark cover, the light spot of a hint.
/// Touches still end at the cover.
class Hole : public Element {
public:
  bool MakesNode() const override { return true; }
  bool ClipsSiblings() const override { return true; }
  void BeginClip(Painter& painter) override;
  void EndClip(Painter& painter) override;
  FIELDS(_radius)

private:
  Corners _radius{Vec4(10000)};  // a circle
};

#pragma once
#include "engine/ui/Box.h"

class Painter;
struct PaintEffect;

/// What an interface node inherits from those above it.
struct Inherited {
  float Alpha = 1;
  bool Touchable = true;  ///< Otherwise touches go through to what lies below.
  Vec2 Shift{0, 0};       ///< Drawn so many pixels from its place: what stands on a button that is held down.
  const PaintEffect* Effect = nullptr;
  const Node* EffectPlace = nullptr;  ///< Whose units the effect's area has.

  // For the other components of the same node only.
  float Sunk = 0;  ///< How far it is pushed in, 0 to 1.
  bool Usable = true;
};

/// A component of an interface node that draws, measures, arranges, clips or catches touches. It brings the `Box`
/// along.
class Element : public Component {
public:
  Box& GetBox() const { return *_box; }

  /// Changes what this node and all below it inherit.
  virtual void Affect(Inherited& inherited) const {}
  /// Draws below the children, in the units of the box's own space.
  virtual void Draw(Painter& painter, const Inherited& inherited) {}
  /// Begins and ends a clip that holds for the children, or, where so told, for the later siblings.
  virtual void BeginClip(Painter& painter) {}
  virtual void EndClip(Painter& painter) {}
  virtual bool ClipsSiblings() const { return false; }
  /// Whether disabling this component hides its node with all below it.
  virtual bool IsSwitch() const { return false; }

  /// Whether children show at this point of the box's own space.
  virtual bool ShowsChildrenAt(Vec2 point) const { return true; }
  /// Whether a touch inside the box ends here. `alpha` is the inherited one.
  virtual bool CatchesTouch(float alpha) const { return false; }

  /// The room that the content needs on an axis (0 is x), or -1. Heights are asked for when widths stand.
  virtual float ContentSize(int axis) { return -1; }
  /// Gives children their size and place on this axis.
  virtual void Arrange(int axis) {}
  /// Whether `Arrange` does something: then children mark this box when they change.
  virtual bool Arranges() const { return false; }
  virtual void OnResized() {}

protected:
  /// Call it after every change of what `Draw` or `Affect` do: a canvas on which nothing has changed isn't asked again.
  void Redraw() const { GetBox().Redraw(); }

  void OnAdded() override;
  void OnDestroy() override;

private:
  Handle<Box> _box;
};

#pragma once
#include <vector>

#include "engine/ui/Box.h"

/// Gives boxes the sizes that their content needs and the places that rows, columns and grids decide.
///
/// A marked box is laid out before the next drawing, together with all rows above it that its size could move. Widths
/// come first, from the content upwards, then downwards from the rows; heights follow, since a text's height depends on
/// its width. So nested ones come right in one pass. Hidden boxes take no room.
class Layout {
public:
  static void Mark(Box& box);
  /// At once, also what isn't shown yet.
  static void Now(Box& box);
  /// Gives a box its final size at once, whatever is hidden or still waits above it.
  static void Settle(Box& box);
  static bool IsRunning();

  /// All that is marked.
  static void Run();

  // ---- For rows and grids
  /// The children to arrange: those that show and aren't free.
  static bool IsArranged(const Box& child, const Box& parent) { return !child.IsFree() && child.Parent() == &parent; }
  template <class Visit>
  static void ForEach(const Box& box, Visit visit) {
    box.ForEachChild([&](Box& child) {
      if (IsArranged(child, box)) visit(child);
    });
  }
  /// What a child asks for: its own size or that of its content; of a stretched one what its content needs.
  static float Wanted(const Box& box, int axis);
  /// Whether its content decides what it asks for.
  static bool FitsContent(const Box& box, int axis) { return box._size.Auto[axis] && box._content[axis] >= 0; }
  static bool IsFlexible(const Box& box, int axis) { return box._anchor.IsStretched(axis); }
  /// Sets size and lower edge of a child, counted from the lower left corner of its parent.
  static void Give(Box& box, int axis, float low, float size);

private:
  static bool HasLayout(const Box& box);
  static Box& RootOf(Box& box);
  static void LayOut(Box& root);
  static void Measure(Box& box, int axis);
  static void Arrange(Box& box, int axis, bool isArranged);
};

/*
 * Collects boxes whose layout is out of date and lays each out from the topmost box that depends
 * on it. `Mark` queues, `Run` works the queue off, while `Now` and `Settle` lay out at once. Each
 * layout measures from the children upwards and then arranges downwards, first for widths, then
 * for heights. The `_marked` flag of a box ties these together: `Mark` sets it, `Measure` clears
 * it.
 */
#include "engine/ui/layout/Layout.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Element.h"

namespace {
std::vector<Handle<Box>> marked;
// A count and not a flag, since a layout may start another one, whose end must not end the outer
// one.
int running = 0;

bool Arranges(const Box& box) {
  for (Element* element : box.Elements()) {
    if (element->IsEnabled() && element->Arranges()) return true;
  }
  return false;
}
}  // namespace

bool Layout::IsRunning() { return running > 0; }

/// The topmost box whose layout depends on this one.
Box& Layout::RootOf(Box& box) {
  Box* root = &box;
  for (Box* parent = root->Parent(); parent && Arranges(*parent); parent = root->Parent()) root = parent;
  return *root;
}

void Layout::Mark(Box& box) {
  if (!box.GetNode().IsActive()) return;  // it marks itself when it shows
  Box& root = RootOf(box);
  bool fits = (root._size.Auto[0] || root._size.Auto[1]) && !root._elements.empty();
  // A root that neither fits its content nor arranges children has nothing to lay out. The flag
  // keeps a box from being queued twice.
  if ((!fits && !Arranges(root)) || std::exchange(root._marked, true)) return;
  marked.push_back(&root);
}

void Layout::Now(Box& box) { LayOut(RootOf(box)); }

void Layout::Settle(Box& box) {
  // With nothing marked, an active box already has its final size.
  if (marked.empty() && box.GetNode().IsActive()) return;
  std::vector<Box*> chain;
  for (Box* above = &box; above; above = above->Parent()) chain.push_back(above);
  // A layout reaches all below it except what is hidden, so that begins anew.
  bool reached = false;
  // Runs from the top down, since a box's size may come from those above it.
  for (size_t i = chain.size(); i-- > 0;) {
    Box& next = *chain[i];
    if (!next.GetNode().IsSelfActive()) reached = false;
    bool sizesItself = (next._size.Auto[0] || next._size.Auto[1]) && !next._elements.empty();
    if (reached || (!sizesItself && !Arranges(next))) continue;
    LayOut(next);
    reached = true;
  }
}

void Layout::Run() {
  // What a layout shows may mark more; what never comes to rest goes on in the next frame.
  for (int round = 0; round < 8 && !marked.empty(); ++round) {
    // The list is taken out first, so that marks made during a layout go into a fresh one and
    // don't disturb this loop.
    for (auto& root : std::exchange(marked, {})) {
      if (!root || !root->_marked) continue;  // gone, or laid out with one above it
      Guard([&] { LayOut(*root); });
    }
  }
}

void Layout::LayOut(Box& root) {
  struct Running {
    Running() { ++running; }
    ~Running() { --running; }
  } now;
  for (int axis : {0, 1}) {
    Measure(root, axis);
    Arrange(root, axis, false);
  }
}

void Layout::Measure(Box& box, int axis) {
  box._marked = false;
  box.ForEachChild([axis](Box& child) { Measure(child, axis); });
  // Stays -1 where no enabled element names a size; the box then keeps the size it has.
  float content = -1;
  for (Element* element : box._elements) {
    if (element->IsEnabled()) content = std::max(content, element->ContentSize(axis));
  }
  box._content[axis] = content;
}

void Layout::Arrange(Box& box, int axis, bool isArranged) {
  // Only a box that no parent arranges takes its content's size here; the others got theirs from
  // `Give`.
  if (!isArranged && box._size.Auto[axis] && box._content[axis] >= 0 && box._given[axis] != box._content[axis]) {
    box._given[axis] = box._content[axis];
    box.Refresh();
  }
  bool arranges = false;
  for (size_t i = 0; i < box._elements.size(); ++i) {
    Element* element = box._elements[i];
    if (!element->IsEnabled() || !element->Arranges()) continue;
    element->Arrange(axis);
    arranges = true;
  }
  box.ForEachChild([&](Box& child) { Arrange(child, axis, arranges && IsArranged(child, box)); });
}

float Layout::Wanted(const Box& box, int axis) {
  bool flexible = IsFlexible(box, axis);
  // A stretched box without content asks for 0, not for its set size.
  if ((flexible || box._size.Auto[axis]) && box._content[axis] >= 0) return box._content[axis];
  return flexible ? 0 : box._size.Value[axis];
}

void Layout::Give(Box& box, int axis, float low, float size) {
  if (box._given[axis] != size) {
    box._given[axis] = size;
    box.Refresh();
  }
  Vec3 at = box.GetNode().LocalPosition();
  // The position is that of the pivot: with a pivot of 0.5, a low of 10 and a size of 40 it lies
  // 30 above the parent's lower edge.
  at[axis] = box.Parent()->Area().Min[axis] + low + box.Pivot()[axis] * size;
  box.GetNode().SetLocalPosition(at);
}

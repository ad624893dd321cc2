#pragma once
#include "engine/scene/Node.h"

class Animator;
class ScrollView;

/// Small services for nodes, layouts and flights.
namespace ProjectUtil {

/// Scrolls up or down until the item stands at the place of the view's own node, as far as the content reaches.
void ScrollToItem(const Node& item, ScrollView& scrollRect);
/// Lets a label whose value has changed shrink back from twice its size.
void ScaleAnimationForUpdateLabel(const Handle<Node>& target);
/// In seconds; 0 where the animator has no clip of this name.
float GetDurationAnimation(const Animator& animator, std::string_view animationName);

inline void SetLayerRecursive(int32_t layer, Node& target) { target.SetLayer(layer, true); }
template <class T>
Handle<T> RecursiveFindComponentInParent(const Node& trm) {
  return trm.GetAbove<T>();
}

/// Marks a box and those above it for the layout; with `yield` one in each frame.
Task<> RebuildLayout(Handle<Node> rect, bool yield);
/// The same every 25 ms of real time.
Task<> RebuildLayoutForTime(Handle<Node> rect, int32_t ms);

/// Start, bend and end of a flight in the x-y plane. The bend lies at `midPointRate` of the way, aside by
/// `midLengthRate` of its length: above it, or on either side.
std::array<Vec3, 3> GetTwoPathFromSpline(Vec3 p1, Vec3 p2, float midLengthRate, float midPointRate, bool isRandom);

}  // namespace ProjectUtil

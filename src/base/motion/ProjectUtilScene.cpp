/*
 * Helpers that act on nodes handed in by the caller and keep no state of their own. The two layout
 * tasks work together: the timed one repeats the walk of the other.
 */
#include "base/motion/ProjectUtilScene.h"

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/scene/NodeTweens.h"
#include "engine/ui/lists/ScrollView.h"

void ProjectUtil::ScrollToItem(const Node& item, ScrollView& scrollRect) {
  float range = scrollRect.Range().y;
  // Nothing to scroll, and the division below needs a range above 0.
  if (range <= 0) return;
  const Node& content = scrollRect.Content().GetNode();
  // Both places are taken into the content's space, so its scale doesn't distort the distance.
  // With a range of 400, an item 100 above the view's node moves the position by 0.25.
  float distance = content.ToLocal(item.Position()).y - content.ToLocal(scrollRect.GetNode().Position()).y;
  scrollRect.SetVerticalPosition(std::clamp(scrollRect.VerticalPosition() + distance / range, 0.0f, 1.0f));
}

void ProjectUtil::ScaleAnimationForUpdateLabel(const Handle<Node>& target) {
  target->SetLocalScale(2);
  ScaleTo(target, 1.0f, 0.3f).Ease(Easing::InExpo);
}

float ProjectUtil::GetDurationAnimation(const Animator& animator, std::string_view animationName) {
  if (!animator.Controller()) return 0;
  for (auto& clip : animator.Controller()->Clips()) {
    if (clip && clip->Name() == animationName) return clip->Length();
  }
  return 0;
}

Task<> ProjectUtil::RebuildLayout(Handle<Node> rect, bool yield) {
  for (; rect; rect = rect->Parent()) {
    if (yield) co_await NextFrame();
    // The node may have gone during the wait for a frame, so it is checked again. The walk ends at
    // the first node without a box.
    Box* box = rect ? Box::Of(*rect) : nullptr;
    if (!box) break;
    box->MarkForLayout();
  }
}

Task<> ProjectUtil::RebuildLayoutForTime(Handle<Node> rect, int32_t ms) {
  constexpr int32_t stepMs = 25;
  // 100 ms gives four passes; less than 25 gives none.
  for (int32_t left = ms / stepMs; left > 0 && rect; --left) {
    RebuildLayout(rect, false).Forget();
    co_await Delay(stepMs * 0.001f, Clock::Real);
  }
}

std::array<Vec3, 3> ProjectUtil::GetTwoPathFromSpline(Vec3 p1, Vec3 p2, float midLengthRate, float midPointRate,
                                                      bool isRandom) {
  Vec3 direction = Normalize(p2 - p1);
  // The direction after a quarter turn to the left, in the x-y plane.
  Vec3 aside(-direction.y, direction.x, 0);
  // Without chance, the side depends on whether the flight goes right, which puts the bend above
  // in both cases. From (0, 0) to (10, 0) with a length rate of 0.2 and a point rate of 0.5 it
  // lies at (5, 2).
  bool isLeft = isRandom ? Random::Shared().Range(0, 2) == 0 : p1.x < p2.x;
  return {p1, Lerp(p1, p2, midPointRate) + aside * (isLeft ? 1.0f : -1.0f) * Distance(p1, p2) * midLengthRate, p2};
}

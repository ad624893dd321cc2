/*
 * Checks tweens by stepping through frames of 0.1 s and comparing the node's scale, place and
 * direction. The node is inactive throughout, which must not hold them up.
 */
#include "engine/scene/NodeTweens.h"

#include "engine/scene/SceneFixture.h"

struct NodeTweensTest : SceneTest {
  Handle<Node> node = Node::Create("node");
  NodeTweensTest() { node->SetActive(false); }  // they don't mind
};

TEST_F(NodeTweensTest, OnOnePropertyTheLastWinsThoughItEndsFirst) {
  // Overruled by the later tween on the scale, it still runs its full second and ends as done, not
  // as failed.
  auto slow = ScaleTo(node, 0, 1).End();
  MoveLocalAxisTo(node, 0, 7, 1);
  // Its wait of 0.8 s outlasts the later tween on the same axis, which is over after 0.4 s, so the
  // axis ends at 9 and not at 1.
  MoveLocalAxisTo(node, 2, 9, 0.1f).Wait(0.8f);  // not yet begun, so it has its turn later
  Frames(2);
  ScaleTo(node, 2, 0.2f);
  MoveLocalAxisTo(node, 1, 8, 0.2f);
  MoveLocalAxisTo(node, 2, 1, 0.2f);
  Frames(5);
  EXPECT_EQ(node->LocalScale(), Vec3(2));
  EXPECT_FALSE(slow.IsDone());
  Frames(5);
  EXPECT_EQ(node->LocalScale(), Vec3(2));
  EXPECT_EQ(node->LocalPosition(), Vec3(7, 8, 9));
  EXPECT_TRUE(slow.IsDone() && !slow.HasFailed());
}

TEST_F(NodeTweensTest, TurnsBeyondACircleFollowsPointsAndShakesBackToItsPlace) {
  RotateTo(node, {0, 1080, 0}, 1.2f).Ease(Easing::Linear);
  MoveAlong(node, {{0, 0, 0}, {9, 0, 0}, {9, 0, 3}}, 1.2f).Ease(Easing::Linear);
  // Ten of twelve frames: 1080 * 10 / 12 = 900 degrees, and 10 of the path's 9 + 3 units, which is
  // one unit past the corner.
  Frames(10);
  EXPECT_NEAR(node->Forward().z, -1, 1e-4f);  // two turns and a half
  EXPECT_LT(Distance(node->Position(), {9, 0, 1}), 1e-4f);
  Frames(3);

  Shake(node, {.Vibrato = 7}, 0.5f);
  Frames(2);
  EXPECT_GT(Distance(node->Position(), {9, 0, 3}), 0.01f);
  Frames(4);
  // Compared exactly, since a shake must put the node back without leaving a remainder.
  EXPECT_EQ(node->Position(), Vec3(9, 0, 3));
}

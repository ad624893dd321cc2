/*
 * Pins down the order in which one frame runs its phases, component hooks, subscriptions and
 * awaited tasks. Each of them appends a word to one shared string; Frame empties it, runs a single
 * frame of 1/60 s and returns what was written, so one comparison checks the whole order.
 */
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/scene/SceneFixture.h"

namespace {
std::string story;

struct Witness : Component {
  void Start() override { story += "start "; }
  void FixedUpdate() override { story += "fixed "; }
  void Update() override { story += "update "; }
  void LateUpdate() override { story += "late "; }
};
}  // namespace

struct FrameTest : SceneTest {
  void Mark(Phase phase, const char* word) {
    loop.Do(phase, [=] { story += word; });
  }
  std::string Frame() {
    story.clear();
    Frames(1, 1.0 / 60);
    return story;
  }
};

TEST_F(FrameTest, GoesThroughItsStationsInOrder) {
  auto node = Node::Create("node");
  node->Add<Witness>();
  // Uses up the start of this Witness, so that the next frame shows a single start, that of the
  // second one. That one starts after physics, hence one "fixed" but two "update".
  Frame();

  Mark(Phase::Transfers, "transfers ");
  Mark(Phase::Input, "input ");
  Mark(Phase::Physics, "contacts ");
  Mark(Phase::Animation, "animation ");
  Mark(Phase::Layout, "layout ");
  Mark(Phase::Draw, "draw ");
  EveryFixedStep().Subscribe(node.get(), [] { story += "each-step "; });
  EveryFrame().Subscribe(node.get(), [] { story += "each-frame "; });
  EveryLateFrame().Subscribe(node.get(), [] { story += "each-late "; });
  node->Add<Witness>();
  auto wait = [](Task<> wait, const char* word) -> Task<> { co_await wait, story += word; };
  wait(EndOfFrame(), "end ").Forget();
  // Shorter than the frame of about 0.0167 s, so it is due in the same frame as the others. The
  // waits and the tween of no length happen once and are missing from the second frame.
  wait(Delay(0.01f), "delay ").Forget();
  wait(NextFrame(), "next ").Forget();
  Tween(node.get(), 0, [](float) { story += "tween "; });

  EXPECT_EQ(Frame(),
            "transfers input fixed each-step contacts start update update each-frame next delay tween animation "
            "late late each-late layout draw end ");
  // At scale 0 no fixed step comes due, which takes the contacts away too, while updates, layout
  // and drawing go on.
  Time::SetScale(0);
  EXPECT_EQ(Frame(), "transfers input update update each-frame animation late late each-late layout draw ");
}

TEST_F(FrameTest, WhatAnUpdateBringsFollowsTheCameraInTheSameFrame) {
  struct Rig : Component {
    void LateUpdate() override { story += "camera "; }
    int32_t LateOrder() const override { return -1; }
  };
  auto node = Node::Create("node");
  // Both components arrive after this frame's updates: the Witness still gets its start and its
  // late update, but no update. Rig is added last and yet goes first, since its LateOrder is
  // lower.
  EveryFrame().SubscribeOnce(node.get(), [&] { node->Add<Witness>(), node->Add<Rig>(); });
  Mark(Phase::Draw, "draw ");
  EXPECT_EQ(Frame(), "start camera late draw ");
}

/*
 * Plays clips written as XML on small prefabs and checks the poses, method calls, waits and errors
 * that come of it. The fixture writes a clip file and a prefab; Make hands out an inactive copy,
 * which a test poses directly with SetNormalizedTime or lets run with Frames. A plain frame moves
 * a clip by 0.1 s, so the one-second clips take ten. Several tests end by comparing errors with an
 * empty list, so an unexpected message fails them too.
 */
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/animation/AnimationClipPlayerTrack.h"
#include "engine/animation/AnimationFixture.h"
#include "engine/animation/MultipleAnimationClipPlayer.h"
#include "engine/scene/NodeTweens.h"

struct ClipPlayerTest : AnimationTest {
  ClipPlayerTest() {
    // The values expected below follow from these keys. A key without a curve name takes effect
    // when its own time is reached, as count and text do; Linear and OutQuad blend towards the key
    // they stand at.
    Write("Animation/box", R"(<Clips>
      <Clip name="Open" length="1">
        <Node path="lid" position="0: 1 0 0 | 1: 5 0 0 Linear" rotation="0: 0 0 0 | 1: 0 720 0 Linear"
              active="0: false | 0.5: true"/>
        <Lamp alpha="0: 0 | 1: 1 Linear" tint="0: #000000 | 1: #FF0000 OutQuad" count="0: 3 | 0.5: 7"
              text="0: shut | 0.5: wide open"/>
        <Event at="0" call="Foot"/> <Event at="0.5" call="Hit" int="12" text="hand"/> <Event at="1" call="PlaySound" text="se"/>
      </Clip>
      <Clip name="Spin" loop="true">
        <Node path="lid" move="0: 0 0 0 | 0.5: 0 2 0 Linear | 1: 0 0 0 Linear" stretch="0: 1 0.5 1"/>
        <Event at="0.25" call="SetPower" int="4"/>
      </Clip></Clips>)");
    // The lid stands at 9 9 9, which no key of Open has, so a pose that was not applied shows.
    // Open finds it by the path lid although it lies under hinge.
    Write("Prefab/Box", R"(<Node>
      <AnimationClipPlayer animationClip="Animation/box/Open"/> <Lamp/>
      <Node id="hinge"><Node id="lid" position="9 9 9" scale="2"/></Node></Node>)");
  }
  Handle<Node> Make(const std::string& prefab = "Prefab/Box") {
    auto box = Prefab::Load(prefab)->Copy();
    box->SetActive(false);
    box->SetParent(nullptr);
    return box;
  }
};

TEST_F(ClipPlayerTest, SettingTheTimePosesAtOnceWhereverTheNodeStands) {
  auto box = Make();
  auto player = box->Get<AnimationClipPlayer>();
  auto lid = box->Find("lid");
  auto lamp = box->Get<Lamp>();
  Time::SetScale(0);
  EXPECT_EQ(player->Length(), 1);

  // The second round begins with the lid in the end pose of the first, so the early time has to
  // switch it off again and take Count back from 7 to 3.
  for (bool active : {false, true}) {
    box->SetActive(active);
    player->Pause();
    player->SetNormalizedTime(0.25f);
    EXPECT_EQ(lid->LocalPosition(), Vec3(2, 0, 0));
    EXPECT_NEAR((lid->LocalRotation() * Forward).z, -1, 1e-6);  // half a turn of two
    EXPECT_FALSE(lid->IsSelfActive());
    EXPECT_EQ(std::tuple(lamp->_alpha, lamp->Count, lamp->Text), std::tuple(0.25f, 3, "shut"));
    // OutQuad at 0.25 is 1 - 0.75 * 0.75 = 0.4375.
    EXPECT_FLOAT_EQ(lamp->Tint.R, 0.4375f);
    player->SetNormalizedTime(2);
    EXPECT_EQ(player->NormalizedTime(), 1);
    EXPECT_TRUE(lid->IsSelfActive());
    EXPECT_EQ(std::tuple(lamp->_alpha, lamp->Count, lamp->Text), std::tuple(1.0f, 7, "wide open"));
  }
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ClipPlayerTest, PlaysBothWaysAndLeavesAloneWhatTweensDoAfterwards) {
  auto box = Make();
  auto player = box->Get<AnimationClipPlayer>();
  auto lid = box->Find("lid");
  box->SetActive(true);
  Frames(1);
  EXPECT_EQ(lid->LocalPosition(), Vec3(1, 0, 0));  // the first frame
  EXPECT_FALSE(player->IsPlaying());

  auto open = player->PlayAsync();
  Frames(10);
  EXPECT_FALSE(open.IsDone());
  EXPECT_EQ(lid->LocalPosition(), Vec3(5, 0, 0));
  // The tenth frame shows the last pose, and the wait ends one frame later.
  Frames(1);
  EXPECT_TRUE(open.IsDone());
  EXPECT_TRUE(player->IsPlaying());
  // The tween is over after two of the five frames. A player still writing its end pose would pull
  // the lid back.
  MoveLocalTo(lid, {0, 0, 8}, 0.2f);
  Frames(5);
  EXPECT_EQ(lid->LocalPosition(), Vec3(0, 0, 8));

  auto close = player->PlayBackAsync();
  EXPECT_EQ(lid->LocalPosition(), Vec3(5, 0, 0));
  Time::SetScale(0);
  Frames(20);
  EXPECT_FALSE(close.IsDone());
  Time::SetScale(1);
  Frames(11);
  EXPECT_TRUE(close.IsDone());
  EXPECT_EQ(lid->LocalPosition(), Vec3(1, 0, 0));
  EXPECT_FALSE(player->IsPlaying());

  // Whoever turns it round on the way ends the other's wait.
  open = player->PlayAsync();
  // Five frames stop halfway, so the first wait is still open when the direction changes. It then
  // ends as done, not as failed.
  Frames(5);
  close = player->PlayBackAsync();
  Frames(1);
  EXPECT_TRUE(open.IsDone());
  player->Play();
  Frames(11);
  EXPECT_TRUE(close.IsDone());
  EXPECT_EQ(player->NormalizedTime(), 1);

  open = player->PlayAsync();
  box->Destroy();
  Frames(1);
  EXPECT_TRUE(open.HasFailed());  // cancelled
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ClipPlayerTest, WhatEndsOrPausesWhileHiddenShowsItsLastPose) {
  auto ended = Make(), paused = Make();
  for (auto& box : {ended, paused}) box->Get<AnimationClipPlayer>()->Play();
  // Time runs on for inactive boxes: twelve frames in all take one past its end, while the other
  // is paused after five, at 0.5.
  Frames(5);
  paused->Get<AnimationClipPlayer>()->Pause();
  Frames(7);
  for (auto& box : {ended, paused}) box->SetActive(true);
  Frames(1);
  EXPECT_EQ(ended->Get<Lamp>()->_alpha, 1);
  EXPECT_NEAR(paused->Get<Lamp>()->_alpha, 0.5f, 1e-5f);
}

TEST_F(ClipPlayerTest, CallsMethodsByNameOnceARoundAfterThePoses) {
  Write("Prefab/Pair", R"(<Node>
    <MultipleAnimationClipPlayer animationClips="Animation/box/Open | Animation/box/Spin"/><Lamp/>
    <Node id="lid" position="9 9 9" scale="2"/></Node>)");
  auto box = Make("Prefab/Pair");
  box->SetActive(true);
  auto player = box->Get<MultipleAnimationClipPlayer>();
  auto lamp = box->Get<Lamp>();
  auto lid = box->Find("lid");

  player->Play(0);
  Frames(15);
  EXPECT_EQ(lamp->Calls, "foot hit 12hand se ");
  lamp->Calls.clear();
  player->Play(1);
  // stretch multiplies the prefab's scale: 2 * (1, 0.5, 1) = (2, 1, 2).
  EXPECT_EQ(lid->LocalScale(), Vec3(2, 1, 2));
  // In 2.5 s the loop, whose last key is at 1 s, passes 0.25 three times and stops halfway through
  // a round, where move is at its height of 2.
  Frames(25);
  EXPECT_EQ(lamp->Calls, "4 4 4 ");
  EXPECT_NEAR(lid->LocalPosition().y, 9 + 2, 1e-4);  // on top of where it stood before any clip
  EXPECT_EQ(lid->LocalPosition().x, 9);

  // Neither clip has the index 7. The calls stop: another second of Spin would have passed 0.25
  // and added a 4.
  player->SetClipIndex(7);
  EXPECT_EQ(player->Length(), 1);
  Frames(10);
  EXPECT_EQ(lamp->Calls, "4 4 4 ");
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ClipPlayerTest, ReportsWhatIsWrongWithItsPlaceAndLoadsTheRest) {
  Write("Animation/bad", R"(<Clips>
  <Clip name="A">
    <Lampe alpha="0: 1"/>
    <Node path="lid" position="0: 1 2 | 1: 3 3 3" colour="0: 1"/>
    <Event at="1"/>
  </Clip>
</Clips>)");
  auto clip = AnimationClip::Load("Animation/bad/A");
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->Length(), 1);
  EXPECT_EQ(clip->Tracks().size(), 1u);
  // A further load from the same file reports just the missing clip, not the four faults again.
  EXPECT_FALSE(AnimationClip::Load("Animation/bad/B"));
  EXPECT_FALSE(AnimationClip::Load("Animation/none/A"));
  EXPECT_EQ(errors, (std::vector<std::string>{
                        "Animation/bad.xml:3: <Lampe> is no component",
                        "Animation/bad.xml:4: <Node> has a key that can't be read: \"0: 1 2\"",
                        "Animation/bad.xml:4: <Node> has no colour",
                        "Animation/bad.xml:5: <Event> calls nothing",
                        "Animation/bad.xml has no clip B",
                        "Animation/none.xml: there is no such file",
                        "Animation/none.xml has no clip A",
                    }));
  // A player without a clip is over at once.
  auto node = Node::Create("empty");
  EXPECT_TRUE(node->Add<AnimationClipPlayer>()->PlayAsync().IsDone());
  EXPECT_TRUE(node->Get<AnimationClipPlayer>()->PlayBackAsync().IsDone());
}

TEST_F(ClipPlayerTest, ATrackRunsThroughTheClipInEachOfItsStretches) {
  Write("Prefab/Show",
        R"(<Node><Use prefab="Box" id="box"/><AnimationClipPlayerTrack player="#box" clips="1 2 | 4 0.5"/></Node>)");
  auto show = Make("Prefab/Show");
  auto track = show->Get<AnimationClipPlayerTrack>();
  auto player = show->GetBelow<AnimationClipPlayer>(true);
  EXPECT_EQ(track->Length(), 4.5f);
  // Each pair in clips is a start and a duration: second 2 is (2 - 1) / 2 = 0.5 through the first,
  // 4.125 is 0.125 / 0.5 = 0.25 through the second. Outside the stretches the player keeps what it
  // had, so the order of these times matters.
  for (auto [second, part] : {std::pair{2.0f, 0.5f}, {3, 1}, {3.5f, 1}, {4.125f, 0.25f}, {9, 0.25f}}) {
    track->SetTime(second);
    EXPECT_FLOAT_EQ(player->NormalizedTime(), part) << second;
  }
}

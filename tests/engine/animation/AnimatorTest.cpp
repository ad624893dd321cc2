/*
 * Plays a small state machine frame by frame and reads its effect from node poses, the Lamp's
 * record and the animator's states. The fixture writes clips, a controller, an override and a
 * prefab, then copies the prefab into the active scene, which starts the animator. A frame lasts a
 * tenth of a second, and the clip lengths and fades are chosen to fit. Body positions tell the
 * clips apart: Idle is at the origin, Run at x 10, Attack at y 5 and Dead at y -1.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/AnimationFixture.h"

struct AnimatorTest : AnimationTest {
  Handle<Animator> animator;
  Handle<Node> body;

  AnimatorTest() {
    Write("Animation/toy", R"(<Clips>
      <Clip name="Idle" loop="true" length="1"><Node path="body" position="0: 0 0 0"/></Clip>
      <Clip name="Run" loop="true" length="0.5"><Node path="body" position="0: 10 0 0"/></Clip>
      <Clip name="Attack" length="0.6"><Node path="body" position="0: 0 5 0" scale="0: 3"/><Event at="0.3" call="Hit"/></Clip>
      <Clip name="Dead" length="1"><Node path="body" position="0: 0 -1 0"/></Clip>
      <Clip name="Wave" length="1"><Lamp tint="0: #FF0000"/></Clip></Clips>)");
    Write("Animator/Toy", R"(<AnimatorController clips="Animation/toy">
      <Float name="Speed"/><Int name="Weapon" value="3"/><Bool name="IsDead"/><Trigger name="Attack"/><Trigger name="Wave"/>
      <Float name="AttackSpeed" value="1"/>
      <Layer name="Base">
        <Any><Go to="Dead" if="IsDead"/><Go to="Attack" if="Attack, Weapon is 3" fade="0.2"/></Any>
        <State name="Locomotion"><Blend by="Speed"><Clip name="Idle" at="0"/><Clip name="Run" at="1"/></Blend></State>
        <State name="Attack" clip="Attack" speedBy="AttackSpeed"><Go to="Locomotion" after="1"/></State>
        <State name="Dead" clip="Dead"><Go to="Locomotion" if="not IsDead"/></State>
      </Layer>
      <Layer name="Arms" weight="0.5"><State name="None"><Go to="Wave" if="Wave"/></State><State name="Wave" clip="Wave"/></Layer>
    </AnimatorController>)");
    Write("Animator/Troll", R"(<AnimatorOverride controller="Animator/Toy">
      <Clip name="Attack" clip="Animation/toy/Dead"/><Clip name="Smash" clip="Animation/toy/Dead"/>
    </AnimatorOverride>)");
    Write("Prefab/Toy",
          R"(<Node><Animator controller="Animator/Toy"/><Lamp/><Node id="body" position="0 1 0"/></Node>)");

    // Comes after all the writing, because the prefab names the controller and the controller
    // names the clips. The body's y of 1 is in no clip, so any other value shows that a clip has
    // posed it.
    auto toy = Prefab::Load("Prefab/Toy")->CopyTo(Scenes::Active()->Top());
    animator = toy->Get<Animator>();
    body = toy->Child("body");
  }
};

TEST_F(AnimatorTest, ATriggerActsWithTheNextAnimationAndItsStateCanBeAwaited) {
  EXPECT_EQ(body->LocalPosition(), Vec3(0));  // posed by the activation
  animator->SetTrigger("Attack");
  // A name the controller doesn't know is ignored.
  animator->SetTrigger("NoSuchThing");
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Locomotion"));
  // Asked for before the change of state has begun, so it has to wait for Attack to come and then
  // to end.
  auto attack = animator->NextStateEnd();

  Frames(1);
  EXPECT_EQ(animator->CurrentState().Path, NameHash("Base.Locomotion"));
  EXPECT_EQ(animator->NextState().Name, NameHash("Attack"));
  // The fade takes 0.2 seconds, so one frame is half of it and y is 5 * 0.5 = 2.5. Until it is
  // over, Attack is the next state and not the current one.
  EXPECT_EQ(body->LocalPosition(), Vec3(0, 2.5f, 0));  // half-way through the fade
  Frames(1);
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Attack"));
  EXPECT_EQ(body->LocalScale(), Vec3(3));
  // Six frames make up the clip's 0.6 seconds, but the state is left with the frame after that.
  Frames(4);
  EXPECT_FALSE(attack.IsDone());
  Frames(1);
  EXPECT_TRUE(attack.IsDone());
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Locomotion"));
  EXPECT_EQ(body->LocalScale(), Vec3(1));  // which nobody moves any more
  EXPECT_EQ(animator->GetNode().Get<Lamp>()->Calls, "hit 0 ");

  // Without a state that follows, the wait ends after its limit of the animator's own time.
  animator->SetInt("Weapon", 1);
  // Attack also requires Weapon to be 3, so this trigger leads nowhere and no state follows.
  animator->SetTrigger("Attack");
  animator->SetSpeed(0.5f);
  // At half speed a frame brings 0.05 seconds of the animator's time, so the limit of 1 takes 20
  // frames. The checks at 19 and 22 leave room for rounding.
  attack = animator->NextStateEnd(0, 1);
  Frames(19);
  EXPECT_FALSE(attack.IsDone());
  Frames(3);
  EXPECT_TRUE(attack.IsDone());
  animator->GetNode().SetActive(false);
  // An inactive animator gets no frames, so the wait must be over at once or it would never end.
  EXPECT_TRUE(animator->NextStateEnd().IsDone());
}

TEST_F(AnimatorTest, ActivationStartsAnewButKeepsNumbers) {
  Node& toy = animator->GetNode();
  animator->SetBool("IsDead", true);
  animator->SetFloat("Speed", 1);
  Frames(2);
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Dead"));

  toy.SetActive(false);
  // Set while inactive, so the activation drops it, as it drops IsDead, which would lead straight
  // back to Dead. Speed and AttackSpeed are numbers and stay.
  animator->SetTrigger("Attack");
  animator->SetInt("Weapon", 3);
  animator->SetFloat("AttackSpeed", 2);
  toy.SetActive(true);
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Locomotion"));
  // Speed is still 1, so the activation itself poses the body as Run does, before any frame.
  EXPECT_EQ(body->LocalPosition(), Vec3(10, 0, 0));
  Frames(3);
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Locomotion"));

  animator->SetTrigger("Attack");
  Frames(3);
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Attack"));
  // Three frames at speed 2 are 0.6 seconds, the whole clip. Reaching the end exactly doesn't
  // leave the state yet.
  EXPECT_FLOAT_EQ(animator->CurrentState().NormalizedTime, 1);  // at double speed
}

TEST_F(AnimatorTest, WhatTheHookOfAParentSetsDuringTheActivationCounts) {
  struct Opener : Component {
    // Runs while the panel and everything below it are being activated. The trigger must survive,
    // although activation clears those set earlier.
    void OnEnable() override { GetNode().GetBelow<Animator>()->SetTrigger("Attack"); }
  };
  auto panel = Node::Make("panel");
  panel->Add<Opener>();
  // The toy goes below the panel first, so that the next line brings both into the scene in one
  // activation.
  animator->GetNode().SetParent(panel.get());
  panel->SetParent(nullptr);
  Frames(1);
  EXPECT_EQ(animator->NextState().Name, NameHash("Attack"));
}

TEST_F(AnimatorTest, FloatsBlendStatesAndLayersCoverWhatTheyMove) {
  animator->SetFloat("Speed", 0.25f);
  animator->SetTrigger("Wave");
  Frames(1);
  // A quarter of the way from Idle to Run: x is 10 * 0.25 = 2.5, and the length is 0.75 * 1 + 0.25
  // * 0.5 = 0.875.
  EXPECT_EQ(body->LocalPosition(), Vec3(2.5f, 0, 0));
  EXPECT_FLOAT_EQ(animator->CurrentState().Length, 0.875f);
  // The Arms layer has weight 0.5 and takes the tint half-way to red. It has no say over the body,
  // which its clip doesn't move.
  EXPECT_EQ(animator->GetNode().Get<Lamp>()->Tint, Color(1, 0.5f, 0.5f));

  animator->SetFloat("Speed", 0);
  // Each call moves the value part of the way by the time passed in, without any frame. Twelve
  // steps are 0.2 seconds, as long as the damping time, and reach roughly 0.6. Sixty more all but
  // reach the target.
  for (int i = 0; i < 12; ++i) animator->SetFloat("Speed", 1, 0.2f, 1.0f / 60);
  EXPECT_NEAR(animator->GetFloat("Speed"), 0.6, 0.1);
  for (int i = 0; i < 60; ++i) animator->SetFloat("Speed", 1, 0.2f, 1.0f / 60);
  EXPECT_NEAR(animator->GetFloat("Speed"), 1, 0.01);
}

TEST_F(AnimatorTest, AStateShowsWhatCodeHasHiddenWhenItBeginsAndNotBefore) {
  // None moves nothing, so the first hiding is left alone. Open and Again have a single key at 0
  // for both visibility and scale.
  Write("Animation/chest", R"(<Clips>
    <Clip name="None" length="1"/><Clip name="Open" length="1"><Node path="lid" active="0: true" scale="0: 1"/></Clip>
    <Clip name="Again" length="1"><Node path="lid" active="0: true" scale="0: 1"/></Clip></Clips>)");
  Write("Animator/Chest", R"(<AnimatorController clips="Animation/chest"><Trigger name="Open"/>
    <Layer name="Base"><State name="None" clip="None"><Go to="Open" if="Open"/></State>
      <State name="Open" clip="Open"><Go to="Again" if="Open" fade="0.4"/></State>
      <State name="Again" clip="Again"/></Layer></AnimatorController>)");
  auto chest = Node::Create("chest"), lid = Node::Create("lid", *chest);
  auto opener = chest->Add<Animator>();
  opener->SetController(AnimatorController::Load("Animator/Chest"));
  auto hide = [&] {
    lid->SetActive(false);
    lid->SetLocalScale(0.5f);
    // Two frames in the running state must not undo what code has set. In the second round that
    // state is Open, whose key has already been applied.
    Frames(2);
    EXPECT_FALSE(lid->IsSelfActive());
    EXPECT_EQ(lid->LocalScale(), Vec3(0.5f));
    opener->SetTrigger("Open");
    Frames(1);
    EXPECT_EQ(lid->LocalScale(), Vec3(1));
  };
  hide();
  EXPECT_TRUE(lid->IsSelfActive());
  hide();
  EXPECT_FALSE(lid->IsSelfActive());  // still the old state's part
  // Scale is taken over with the first frame of the 0.4 second fade, but visibility can't be
  // blended. A quarter of the way in it is still the old state's, and at three quarters the new
  // one's.
  Frames(2);
  EXPECT_TRUE(lid->IsSelfActive());
}

TEST_F(AnimatorTest, AnOverrideReplacesClipsAndCanTakeOverWhileItRuns) {
  animator->SetInt("Weapon", 3);
  animator->SetFloat("Speed", 1);
  auto troll = AnimatorController::Load("Animator/Troll");
  // Smash is no clip of the base controller. It is reported with file and line, and the rest of
  // the override still loads.
  EXPECT_EQ(errors, std::vector<std::string>{"Animator/Troll.xml:2: <Clip> takes the place of no clip: Smash"});
  std::string replaced;
  for (auto& [base, replacement] : troll->Overrides()) {
    // Clips without a replacement are listed too, with an empty second half.
    if (replacement) replaced += base->Name() + "=" + replacement->Name();
  }
  EXPECT_EQ(replaced, "Attack=Dead");

  animator->SetController(troll);
  EXPECT_EQ(animator->GetFloat("Speed"), 1);
  animator->SetTrigger("Attack");
  Frames(3);
  EXPECT_EQ(animator->CurrentState().Name, NameHash("Attack"));
  // The state keeps its name and its transitions, but now poses the body with Dead's clip. That
  // clip lasts a second, so the state hasn't ended after three frames.
  EXPECT_EQ(body->LocalPosition(), Vec3(0, -1, 0));
}

TEST_F(AnimatorTest, WhatWasMissingIsFoundOnceItHasCome) {
  // A failed load must not be remembered, or the files written next would not be found under the
  // same paths.
  EXPECT_FALSE(AnimatorController::Load("Animator/Late"));
  EXPECT_FALSE(AnimationClip::Load("Animation/late/Idle"));
  Write("Animator/Late", R"(<AnimatorOverride controller="Animator/Toy"/>)");
  Write("Animation/late", R"(<Clips><Clip name="Idle"/></Clips>)");
  EXPECT_TRUE(AnimatorController::Load("Animator/Late"));
  EXPECT_TRUE(AnimationClip::Load("Animation/late/Idle"));
}

TEST_F(AnimatorTest, StatesInARowKeepTheirTimeWhereverTheFramesFall) {
  Write("Animation/drum", R"(<Clips><Clip name="Beat" length="0.25"><Event at="0.1" call="Foot"/></Clip></Clips>)");
  Write("Animator/Drum", R"(<AnimatorController clips="Animation/drum"><Layer name="Base">
      <State name="Left" clip="Beat"><Go to="Right" after="1"/></State>
      <State name="Right" clip="Beat"><Go to="Left" after="1"/></State></Layer></AnimatorController>)");
  auto drum = Node::Create("drum");
  auto lamp = drum->Add<Lamp>();
  drum->Add<Animator>()->SetController(AnimatorController::Load("Animator/Drum"));
  // A beat of 0.25 seconds never fits whole frames, so what is left over must pass to the next
  // state: 10 / 0.25 = 40 beats with one call each. If every state started on a frame, a beat
  // would take 0.3 seconds and only about 33 would fit.
  Frames(100);  // ten seconds
  EXPECT_EQ(lamp->Calls.size() / std::string("foot ").size(), 40u);
}

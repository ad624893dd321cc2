/*
 * Checks how a character's figure animates, changes its parts and look, and carries weapons. The
 * fixture writes a small set of clips, controllers, materials and a prefab, then loads the prefab
 * into the active scene as a toy whose clip lengths are known. Tests start an animation task, step
 * frames of 0.1 seconds and compare the number of frames with those lengths. The weapon test
 * stands apart: it builds its own node tree and uses the built-in loader.
 */
#include <gmock/gmock.h>

#include "base/App.h"
#include "battle/Battle.h"
#include "battle/character/BattleFieldObject.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterComponents.h"
#include "battle/character/CharacterLook.h"
#include "battle/character/CharacterWeaponAttacher.h"
#include "domain/HeroRows.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "engine/animation/AnimationFixture.h"
#include "engine/render/components/RenderWorld.h"
#include "framework/assets/ResourcesAssetLoader.h"

namespace {
/// Frames last a tenth of a second.
struct CharacterFigure : AnimationTest {
  Handle<Node> toy;
  Handle<CharacterAnimation> animation;

  CharacterFigure() {
    RenderWorld::RegisterTypes();
    Battle::RegisterTypes();
    App::Services().Loader = New<ResourcesAssetLoader>();
    Write("Animation/toy", R"(<Clips><Clip name="Idle" loop="true" length="1"/>
      <Clip name="DefaultAttack01" length="0.6">
        <Event at="0.1" call="OnMoveStart" float="3" int="1"/><Event at="0.2" call="OnAttackEvent" int="2" text="hand"/>
        <Event at="0.3" call="Hit" int="20" text="tail"/><Event at="0.4" call="OnGameObjectChange" int="1"/>
        <Event at="0.4" call="OnMaterialChange" int="1"/>
      </Clip>
      <Clip name="Flinch" length="0.3"/><Clip name="DefaultStun" length="1"/><Clip name="Dead" length="1"/>
      <Clip name="Dash" length="2"/></Clips>)");
    Write("Animator/Toy", R"(<AnimatorController clips="Animation/toy">
      <Trigger name="Attack"/><Int name="AttackType"/><Trigger name="Damage"/><Bool name="Stun"/><Trigger name="Dead"/>
      <Layer name="Base">
        <Any><Go to="Dead" if="Dead"/><Go to="Flinch" if="Damage"/><Go to="Stun" if="Stun"/>
          <Go to="Attack" if="Attack, AttackType is 1"/></Any>
        <State name="Locomotion" clip="Idle"/>
        <State name="Attack" clip="DefaultAttack01"><Go to="Locomotion" after="1"/></State>
        <State name="Flinch" clip="Flinch"><Go to="Locomotion" after="1"/></State>
        <State name="Stun" clip="DefaultStun"/><State name="Dead" clip="Dead"/>
      </Layer></AnimatorController>)");
    Write("Animator/Axe", R"(<AnimatorOverride controller="Animator/Toy">
      <Clip name="DefaultStun" clip="Animation/toy/Dash"/></AnimatorOverride>)");
    Write("Material/Calm", R"(<Material shader="Toon"/>)");
    Write("Material/Angry", R"(<Material shader="Unlit"/>)");
    Write("Prefab/Toy",
          R"(<Node id="toy"><Animator controller="Animator/Toy"/><CharacterAnimation/><BattleFieldObject angleX="90"/>
      <AnimationGameObjectChanger entities="#smile #frown"/><CharacterComponentObjectActivator objects="#hand"/>
      <AnimationMaterialChanger><entities renderer="#smile" materials="Material/Calm | Material/Angry" targetMaterialIndex="3"/></AnimationMaterialChanger>
      <Node id="body"><Node id="hand"/><MeshRenderer id="smile"/><Node id="frown" active="false"/></Node></Node>)");
    toy = Prefab::Load("Prefab/Toy")->CopyTo(Scenes::Active()->Top());
    animation = toy->Get<CharacterAnimation>();
    // The loader and the written assets must be in place before the prefab is loaded, and the copy
    // must exist before its animation can be initialized with it.
    animation->Initialize(toy);
  }
  ~CharacterFigure() override {
    App::Services().Loader = nullptr;
    // Each test of this fixture also fails if errors were collected on the way, so calls with
    // unknown names or indices are checked for staying quiet.
    EXPECT_THAT(errors, testing::IsEmpty());
  }

  // Steps until the task is done and returns the frames used: 0 if it was done already, 100 if it
  // is still running. The task is taken by value, so a test can pass the same one again and go on
  // waiting for it.
  int FramesFor(Task<> play) {
    int frames = 0;
    for (; !play.IsDone() && frames < 100; ++frames) Frames(1);
    EXPECT_FALSE(play.HasFailed());
    return frames;
  }
  bool IsIn(NameHash state) { return animation->GetAnimator()->CurrentState().Name == state; }
};

TEST_F(CharacterFigure, AnAttackTellsItsEventsAndChangesPartsUntilTheNextLife) {
  std::string story;
  animation->OnMoveStartEvent().Subscribe(
      toy.get(), [&](float rate, bool hurts) { story += Format("{0}{1} ", rate, hurts ? "!" : ""); });
  animation->OnShootEvent().Subscribe(
      toy.get(), [&](int32_t number, Handle<Node> bone) { story += Format("{0}@{1} ", number, bone->Name()); });
  animation->OnEvent().Subscribe(
      toy.get(), [&](auto& event, Handle<Node> bone) { story += Format("{0}@{1}", event.Int, bone->Name()); });
  // The attack clip lasts 0.6 seconds, which is six frames, plus about one for the change of
  // state.
  EXPECT_NEAR(FramesFor(animation->AttackAsync(1)), 7, 1);
  // The event for "tail" arrives with toy as its bone, so an unknown name falls back to the
  // figure's root.
  EXPECT_EQ(story, "3! 2@hand 20@toy");

  for (bool isAngry : {true, false}) {
    EXPECT_EQ(toy->Find("frown")->IsActive(), isAngry);
    EXPECT_NE(toy->Find("smile")->IsActive(), isAngry);
    EXPECT_NE(toy->Find("smile")->Get<Renderer>()->Materials().at(0)->IsToon(), isAngry);
    // Initializing the components must put back entry 0, which the second round checks with
    // isAngry false.
    for (auto& component : toy->GetAll<CharacterComponentBase>()) component->Initialize(nullptr);
  }
}

TEST_F(CharacterFigure, EveryWaitEndsByItselfButNotWhileFrozen) {
  // No transition accepts AttackType 7, so the attack state is never reached and the wait gives up
  // after about 50 frames, or five seconds.
  EXPECT_NEAR(FramesFor(animation->AttackAsync(7)), 50, 2);
  EXPECT_NEAR(FramesFor(animation->AwaitState({"Nowhere"})), 50, 2);
  EXPECT_EQ(FramesFor(animation->AwaitState({}, [] { return true; })), 1);

  animation->Freeze(true);
  animation->SetAnimationSpeed(0.5f);
  auto attack = animation->AttackAsync(1);
  // One hundred frames are twice the limit seen above, so the limit must stand still during a
  // freeze as well.
  EXPECT_EQ(FramesFor(attack), 100);
  animation->Freeze(false);
  // The speed set during the freeze counts afterwards: 0.6 seconds at half speed take 1.2, so
  // about 12 frames and one for the change of state.
  EXPECT_NEAR(FramesFor(attack), 13, 1);
}

TEST_F(CharacterFigure, ADeathLastsUntilItsClipItsLimitOrTheRelease) {
  // Whichever is shorter ends the wait: a limit of 0.45 seconds is passed on the fifth frame,
  // while a limit of 3 leaves the Dead clip to end it after its one second.
  EXPECT_EQ(FramesFor(animation->DieAsync(0.45f)), 5);
  EXPECT_NEAR(FramesFor(animation->DieAsync(3)), 11, 1);
  auto death = animation->DieAsync(3);
  animation->ReleaseAnimation();
  EXPECT_EQ(FramesFor(death), 1);
  // After the release a new death is done at once, until Initialize is called again.
  EXPECT_EQ(FramesFor(animation->DieAsync(3)), 0);

  animation->Initialize(toy);
  death = animation->DieAsync(3);
  toy->Destroy();
  EXPECT_EQ(FramesFor(death), 1);
}

TEST_F(CharacterFigure, RestingTakesBackOnlyAFlinchThatMayBeCancelled) {
  for (bool canCancel : {true, false}) {
    animation->Damage(1, canCancel);
    // Idle comes before the next frame, so a flinch that may be cancelled is withdrawn before the
    // controller enters it.
    animation->Idle();
    Frames(1);
    EXPECT_NE(IsIn("Flinch"), canCancel);
  }
}

TEST_F(CharacterFigure, AnotherControllerBringsItsOwnClips) {
  animation->Stun(true);
  Frames(1);
  EXPECT_TRUE(IsIn("Flinch"));
  EXPECT_EQ(animation->GetAnimationLength(CharacterAnimation::E_AnimationName::DefaultStun), 1);

  FramesFor(animation->ChangeAnimator("Axe", "OfNobody"));
  // There is no controller called "Nothing". The change must end without failing and leave the
  // clips of Axe in use, so DefaultStun keeps the length 2 of the Dash clip.
  FramesFor(animation->ChangeAnimator("Nothing", ""));
  EXPECT_TRUE(animation->IsExistDash());
  EXPECT_EQ(animation->GetAnimationLength(CharacterAnimation::E_AnimationName::DefaultStun), 2);
  EXPECT_FLOAT_EQ(animation->GetAnimationLength("ATTACK"), 0.6f);
  animation->Stun(true);
  Frames(1);
  EXPECT_TRUE(IsIn("Stun"));
}

TEST_F(CharacterFigure, APartShowsForItsTimeAndNotIntoTheNextLife) {
  auto activator = toy->Get<CharacterComponentObjectActivator>();
  auto hand = toy->Find("hand");
  activator->Set(-1, true);
  activator->SetActiveWithAutoDeactive(0, 2, 0.5f);
  // The delay is 0.5 seconds and the time shown is 2, so the hand is visible from 0.5 to 2.5. The
  // steps add up to looks at 0.4, 0.6, 2.4 and 2.7 seconds.
  for (auto [frames, shows] : {std::pair{4, false}, {2, true}, {18, true}, {3, false}}) {
    Frames(frames);
    EXPECT_EQ(hand->IsActive(), shows);
  }
  activator->Set(0, true);
  activator->SetActive(0, true, 0.2f);
  // Initialize must hide the hand and also drop the pending SetActive, which would otherwise show
  // it again 0.2 seconds later.
  activator->Initialize(nullptr);
  Frames(5);
  EXPECT_FALSE(hand->IsActive());
}

TEST_F(CharacterFigure, TheModelIsTiltedAfterItsFrameHasTurned) {
  toy->SetLocalAngles({0, 180, 0});
  toy->Get<BattleFieldObject>()->UpdateRotation();
  // The half turn tells the two orders apart: turning first and tilting by 90 degrees second
  // points forward up, while the reverse order would point it down.
  EXPECT_LT(Distance(toy->Child("body")->Forward(), Up), 0.001f);
}

TEST_F(CharacterFigure, ItsLookChangesWithoutTouchingWhatOthersShare) {
  auto smile = toy->Find("smile")->Get<Renderer>();
  auto shared = New<Material>("Unlit");
  smile->SetMaterial(0, shared);
  CharacterLook look(toy, 2.5f);
  EXPECT_EQ(smile->Values().Float("_RimSize"), 2.5f);
  look.SetRimLight(true);
  look.SetAlpha(0.25f);
  EXPECT_EQ(smile->Values().Float("_RimSize"), 0.95f);
  // The shader value is the alpha minus 1, so 0.25 becomes -0.75.
  EXPECT_EQ(smile->Values().Float("_Tweak_transparency"), -0.75f);
  EXPECT_EQ(smile->Materials().at(0)->Shader(), "Unlit_Transparent");
  // The renderer must switch to a material of its own, as changing the shared one would make each
  // other user of it transparent.
  EXPECT_EQ(shared->Shader(), "Unlit");
}

TEST_F(CharacterFigure, ItsHeadPointIsFoundOnceAlsoInThePool) {
  toy->SetActive(false);
  toy->SetPosition({4, 0, 2});
  toy->SetLocalScale(2);
  toy->Find("smile")->SetLocalPosition({1, 1, 0});
  CharacterLook look(toy);
  // The point stays above the toy's own x of 4, although the smile, at 1 times the scale of 2,
  // lies at x = 6.
  EXPECT_LT(Distance(look.HeadPoint(0.3f)->Position(), {4, 3.3f, 2}), 0.01f);
  toy->SetPosition({0, 0, 0});
  // The second call passes 9 but the height remains 3.3, so the first point is reused, and it has
  // followed the toy to its new position.
  EXPECT_LT(Distance(look.HeadPoint(9)->Position(), {0, 3.3f, 0}), 0.01f);
}

TEST(CharacterWeapons, HangInTheHandsOfTheirKindAndComeBackAfterHiding) {
  Player player;
  HeroRows rows;
  App::Services().Loader = App::BuiltinLoader();
  auto figure = Node::Create("Figure");
  auto ownWeapon = Node::Create("vesk_weapon_base", *figure);
  for (auto* name : {"vesk_weapon_root", "vesk_weapon_root_left"}) {
    auto hand = Node::Create(name, *figure);
    for (auto* slot : {"sword", "dagger", "bow"}) Node::Create(slot, *hand);
  }
  auto weapon = [&](const char* type, const char* model) {
    auto row = AddRow<EquipWeaponMaster>(HeroRows::Sword);
    row->WeaponType = type, row->Prefab = model;
    return As<DataEquipWeapon>(rows.Piece(HeroRows::Sword));
  };
  auto shownIn = [&](const char* hand) {
    size_t count = 0;
    // Only active slots count, so a model left hanging in a hidden slot is not taken for a shown
    // one.
    for (auto& slot : figure->Child(hand)->Children()) count += slot->IsActive() ? slot->Children().size() : 0;
    return count;
  };
  auto attacher = figure->Add<CharacterWeaponAttacher>();
  player.Run(attacher->InitialzeAsync(weapon("Sword", "Sword_2"), figure));

  // One attacher goes through the rows in order, so each change must also clear what the previous
  // row left. An empty name and an unknown model both end with empty hands and the figure's own
  // weapon visible.
  for (auto [type, model, right, left] : {std::tuple{"Dagger", "Dagger_1", 1u, 1u},
                                          {"Bow", "Bow_1", 0, 1},
                                          {"Sword", "Sword_1", 1, 0},
                                          {"Sword", "", 0, 0},
                                          {"Sword", "Sword_1", 1, 0},
                                          {"Sword", "NoSuchModel", 0, 0}}) {
    player.Run(attacher->ChangeAsync(weapon(type, model)));
    attacher->Hide();
    EXPECT_EQ(shownIn("vesk_weapon_root") + shownIn("vesk_weapon_root_left"), 0u);
    attacher->Show();
    EXPECT_EQ(shownIn("vesk_weapon_root"), right) << model;
    EXPECT_EQ(shownIn("vesk_weapon_root_left"), left) << model;
    EXPECT_EQ(ownWeapon->IsActive(), right + left == 0) << model;
  }
}
}  // namespace

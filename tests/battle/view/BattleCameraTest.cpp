/*
 * Drives a copy of the camera rig through played time and reads the outcome from the camera, its
 * effect root and the virtual camera in "focus".
 */
#include "battle/view/BattleCamera.h"

#include "domain/Player.h"
#include "engine/ui/Interface.h"

namespace {
struct BattleCameraTest : testing::Test {
  Player player;
  Handle<Node> rig = Prefab::Load("Prefab/Battle/BattleCamera")->CopyTo(Scenes::Permanent()->Top());
  Handle<BattleCamera> camera = rig->Get<BattleCamera>();
  Handle<VirtualCamera> focus = rig->Find("focus")->Get<VirtualCamera>();
};
}  // namespace

TEST_F(BattleCameraTest, ShowsTheSameWidthOnANarrowScreenWithItsTargetNearTheMiddle) {
  auto hero = Node::Create("hero");
  hero->SetPosition({7, 0, -4});
  camera->Follow(hero);
  // The height grows as the screen narrows: 10 * (1080/1920) / (1080/2400) = 12.5. Effects scale
  // by the larger growth, here 1.25 in height, or 1.111 in width at 1200 pixels.
  for (auto [screen, size, width] :
       {std::tuple{Int2(1080, 2400), 12.5f, 1.25f}, {{1080, 1920}, 10, 1}, {{1200, 1920}, 10, 1.111f}}) {
    Interface::SetScreenSize(screen);
    camera->Initialize(10);
    player.Play(2);
    EXPECT_NEAR(camera->Camera()->Size, size, 1e-3);
    EXPECT_NEAR(camera->EffectRoot()->WorldScale().x, width, 1e-3);
    EXPECT_LT(glm::length(Vec2(camera->Camera()->WorldToViewport(hero->Position())) - Vec2(0.5f, 0.47f)), 0.01f);
  }

  // A window is dragged to another shape during the battle.
  Interface::SetScreenSize({1080, 2400});
  // The last case left the size at 10 and Initialize isn't called again, so the camera must notice
  // the new shape itself.
  player.Play(0.1);
  EXPECT_NEAR(camera->Camera()->Size, 12.5f, 1e-3);
}

TEST_F(BattleCameraTest, SkillsHoldTheFarthestFocusUntilTheLastHasEnded) {
  camera->FocusOnForSkill(800, 1.5f);
  player.Play(0.5);
  camera->FocusOnForSkill(1200, 1.5f);
  player.Play(1.2);
  // At 1.7 s the first skill is over, but the second runs until 2.0 s, so this call must not end
  // the focus.
  camera->FocusOff();
  EXPECT_TRUE(focus->IsActive());
  EXPECT_FLOAT_EQ(focus->Distance, 12);
  player.Play(0.5);
  camera->FocusOff();
  EXPECT_FALSE(focus->IsActive());

  camera->SetCustomCameraDistance(5);
  float fixed = focus->Distance;
  camera->FocusOn(900);
  EXPECT_EQ(focus->Distance, fixed);
}

TEST_F(BattleCameraTest, AShakeGivesWayOnlyToALongerOneUnlessItIsPassable) {
  for (auto [firstIsPassable, time, isPassable, power] :
       {std::tuple{false, 0.1f, false, 1}, {false, 0.5f, false, 2}, {false, 0.5f, true, 1}, {true, 0.1f, true, 2}}) {
    camera->Shake(0.3f, 1, firstIsPassable);
    camera->Shake(time, 2, isPassable);
    EXPECT_EQ(focus->Shake, power);
    // Outlasts the longest shake of 0.5 s, so each case starts from rest.
    player.Play(0.6);
    EXPECT_EQ(focus->Shake, 0);
  }
}

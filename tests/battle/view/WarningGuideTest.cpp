/*
 * Checks the warning guides on the Skirmish field: the path that a raycast gives, guides tied to a
 * shooter, and ground marks that stand by themselves. Spawning and hiding are tasks, so they go
 * through player.Run, which steps frames until they end, while player.Play lets the guides that
 * already stand move on.
 */
#include "battle/root/BattlePrefabCache.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "battle/view/WarningAttackGuides.h"
#include "domain/Player.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"

namespace {
/// Its only wall runs across the field, with its face at z = -10.5.
struct WarningGuideTest : testing::Test {
  Player player;
  uint32_t walls = Layers::Mask({"Wall"});
  Handle<Node> field = Prefab::Load("Prefab/Gallery/Skirmish")->CopyTo(Scenes::Permanent()->Top());
  Handle<Node> shooter = Node::Create("shooter");
  Ref<WarningAttackGuideManager> guides = New<WarningAttackGuideManager>(New<BattlePrefabCache>(*field));
};
}  // namespace

TEST_F(WarningGuideTest, APathBouncesOffWallsAndGoesOnOnlyWhereItHasALength) {
  struct Case {
    Vec3 direction;
    int32_t bounces, maxDistance;
    std::vector<Vec2> path;
  };
  // Paths are written as x and z. maxDistance counts hundredths, so 300 ends at z = -3, while 0
  // sets no limit. It holds for each leg anew: in the last case the wall is met after 10.5 / 0.8 =
  // 13.125, at x = 7.875, and the leg after the bounce still runs its full 20, which is 12 in x
  // and 16 in z.
  for (auto& [direction, bounces, maxDistance, expected] :
       {Case{{0, 0, -1}, 0, 0, {{0, 0}, {0, -10.5}}},
        {{0, 0, 1}, 2, 0, {{0, 0}}},
        {{0, 0, -1}, 0, 300, {{0, 0}, {0, -3}}},
        {{0.6, 0, -0.8}, 1, 2000, {{0, 0}, {7.875, -10.5}, {19.875, 5.5}}}}) {
    auto path = WarningAttackGuideBase::GetPathByRaycast({0, 3, 0}, direction, walls, bounces, "", maxDistance);
    ASSERT_EQ(path.size(), expected.size());
    // The points lie at height 0.5, though the ray starts at 3.
    for (size_t i = 0; i < path.size(); ++i)
      EXPECT_LT(glm::distance(path[i], {expected[i].x, 0.5f, expected[i].y}), 0.01f);
  }
}

TEST_F(WarningGuideTest, GuidesFollowTheTurnsOfTheirOwnerAndOutliveHim) {
  auto line = player.Run(guides->SpawnLine(shooter, 0.5f, walls, 0, 0, 4))->Get<LineRenderer>();
  auto trail = player.Run(guides->SpawnTrail(shooter, 1, 1, walls, 300));
  player.Play(0.1);
  EXPECT_EQ(line->PointCount(), 1u);

  shooter->SetForward({0, 0, -1});
  player.Play(0.1);
  EXPECT_NEAR(line->WorldBounds().Min.z, -4, 0.6);
  shooter->Destroy();
  player.Play(1.2);
  // The trail still gets to its 300 hundredths after its shooter is gone.
  EXPECT_NEAR(trail->GetNode().Position().z, -3, 1e-3);
}

TEST_F(WarningGuideTest, AGuideGoesWhenItIsHiddenOrAllAreCleared) {
  auto first = player.Run(guides->SpawnGround("GroundWarning", {1, 0, 2}, 2));
  auto second = player.Run(guides->SpawnGround("GroundWarning", Vec3(0), 1));
  EXPECT_EQ(first->GetNode().WorldScale(), Vec3(2));
  player.Run(first->HideAsync());
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
  guides->Clear();
  EXPECT_FALSE(second);
  EXPECT_FALSE(player.Run(guides->SpawnGround("Gallery/TutorialButton", Vec3(0), 1)));
}

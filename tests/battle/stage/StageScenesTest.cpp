/*
 * Loads the real stage scenes and checks that they can be played: the paths are connected, the
 * walls closed, the waves have room and ponds stay free of props. The helpers take a stage that
 * has already been created and query the path grid and the physics of the scene now loaded.
 * Further tests cover the order of scenes along the road and how PropSpread lays out props on a
 * rim.
 */
#include <algorithm>
#include <set>

#include "TestGame.h"
#include "battle/stage/PropSpread.h"
#include "battle/stage/StageBackgroundManager.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/world/DataWorld.h"
#include "engine/path/PathGrid.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/scene/Scenes.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/StageBattleMaster.h"

namespace {
std::set<std::string> ScenesOfTheTables() {
  // A set, because several rows may name the same scene and each needs loading just once. The
  // ascend stage is named in the global config, so it is added separately.
  std::set<std::string> names{GlobalConfigMaster::GetString(E_GlobalConfig::AscendBattleStagePrefab)};
  for (auto& row : StageBattleMaster::GetList()) names.insert(row->StagePrefab);
  return names;
}

/// Two neighbouring places may be wide enough, and the gap between them not: everybody got stuck in it.
void ExpectNoGapTooNarrow(const PathGraph& graph) {
  constexpr float hero = 0.49f;  // with some room to the half unit of its body
  const uint32_t blocking = Layers::Mask({"Wall", "Obstacle", "Unwalkable"});
  for (auto& node : graph.Nodes()) {
    // Looking only right and forward is enough, since the pair to the left or behind is tested
    // from the other node.
    for (auto [step, aside] : {std::pair{Right, Forward}, {Forward, Right}}) {
      const PathSpot next = graph.Nearest(node.Position + step);
      if (!node.Walkable || !next.Node->Walkable) continue;
      const Vec3 between = (node.Position + next.Node->Position) / 2.0f + Up * 0.5f;
      bool isOpen = false;
      // Tries eleven places across the gap, from -0.5 to 0.5 in steps of 0.1; one that fits is
      // enough. The limit is 0.55 so that rounding in the repeated addition can't drop the last.
      for (float shift = -0.5f; shift < 0.55f; shift += 0.1f)
        isOpen = isOpen || !Physics::CheckSphere(between + aside * shift, hero, blocking);
      EXPECT_TRUE(isOpen) << between.x << " " << between.z;
    }
  }
}

void ExpectAllWaysOpen(const StageBackgroundManager& stage) {
  ExpectNoGapTooNarrow(PathGrid::Active()->Graph("Default"));
  for (auto& graph : PathGrid::Active()->Graphs()) {
    SCOPED_TRACE(graph.Name());
    const auto walkable = std::ranges::count_if(graph.Nodes(), &PathNode::Walkable);
    EXPECT_GE(walkable, 150);
    // Equal numbers mean that there is no walkable pocket cut off from the start. The limit is far
    // above the size of a field, so it doesn't cut the search short.
    EXPECT_EQ(std::ssize(graph.Reachable(stage.StartPosition(), 1'000'000)), walkable);
    EXPECT_TRUE(graph.Nearest(stage.StartPosition()).Node->Walkable);
    for (auto& marker : stage.MonsterPositions())
      EXPECT_TRUE(graph.Nearest(marker->GetNode().Position()).Node->Walkable);
  }
}

void ExpectWallsAllAround(const StageBackgroundManager& stage) {
  for (float height : {0.f, 0.5f, 1.f}) {
    for (int degrees = 0; degrees < 360; ++degrees) {
      const Vec3 way = Rotate(Euler({0, degrees, 0}), Forward);
      auto hit = Physics::Raycast(stage.StartPosition() + Up * height, way, 40, Layers::Mask({"Wall"}));
      ASSERT_TRUE(hit) << degrees;
      // The nearest wall in each direction has to lie close to the field's edge, so a ray that
      // slips through a gap and hits something farther out fails too.
      ASSERT_LT(Distance(hit->Point, stage.WorldBound().ClosestPoint(hit->Point)), 1.2f) << degrees;
    }
  }
}

void ExpectRoomForWaves(const StageBackgroundManager& stage) {
  int farOnes = 0;
  for (auto& marker : stage.MonsterPositions()) {
    const Vec3 place = marker->GetNode().Position();
    EXPECT_FALSE(Physics::CheckSphere(place + Up * 0.5f, 2.5f, Layers::Mask({"Wall", "Obstacle", "Unwalkable"})))
        << place.x << " " << place.z;
    farOnes += Distance(place, stage.StartPosition()) > 6;
  }
  EXPECT_GE(farOnes, 2);
}

/// Nothing grows in a pond, and none comes out behind the wall, which is one unit thick.
void ExpectPondsAmongTheirBanks(const StageBackgroundManager& stage) {
  const auto water = Layers::Mask({"Unwalkable"});
  for (auto& spread : stage.WorldRoot()->GetAllBelow<PropSpread>()) {
    if (spread->Shape != SpreadShape::Area) continue;
    for (auto& prop : spread->GetNode().Children()) {
      if (prop->GetBelow<MeshRenderer>()->Shape == MeshKind::Disc) continue;  // colour below the water
      EXPECT_FALSE(Physics::CheckSphere(prop->Position(), 0.1f, water))
          << prop->Position().x << " " << prop->Position().z;
    }
  }
  const Bounds field = stage.WorldBound();
  for (float z = field.Min.z; z < field.Max.z; z += 0.5f) {
    // One unit outside the field is just past the wall's thickness, on both sides.
    for (float x : {field.Min.x - 1, field.Max.x + 1}) EXPECT_FALSE(Physics::CheckSphere({x, 0, z}, 0.1f, water)) << z;
  }
}

/// It spreads what stands below the node once that is active.
PropSpread& SpreadAlongRim(Node& fence, Vec2 size) {
  // Switched off first, so that adding the component doesn't start the spreading before its
  // settings and the nodes to copy are there. The caller adds those and then activates the fence.
  fence.SetActive(false);
  auto spread = fence.Add<PropSpread>();
  spread->Shape = SpreadShape::Rim;
  spread->Size = size;
  return *spread;
}
}  // namespace

TEST(StageScenes, EachIsWalledInAndTrapsNobody) {
  TestGame game({.Start = Starts::Windows});
  for (auto& name : ScenesOfTheTables()) {
    SCOPED_TRACE(name);
    auto scene = game.Await(Scenes::LoadAsync(name));
    ASSERT_TRUE(scene);
    auto stage = New<StageBackgroundManager>();
    game.Await(stage->Create(nullptr, nullptr));

    ExpectAllWaysOpen(*stage);
    ExpectWallsAllAround(*stage);
    ExpectRoomForWaves(*stage);
    ExpectPondsAmongTheirBanks(*stage);
    EXPECT_TRUE(Physics::Raycast({12, 10, -18}, -Up, 20, Layers::Mask({"PickingGround"})));
    // The scene has to be gone before the next is loaded, or its colliders would take part in the
    // next checks.
    game.Await(Scenes::UnloadAsync(scene));
  }
}

TEST(StageScenes, NoTwoInARowAreTheSameOnTheRoad) {
  TestGame game;
  std::string before;
  for (int32_t number = 1; number <= DataWorld::GetStageTotalCount(10); ++number) {
    auto [world, index] = DataWorld::GetStageToWorld(number);
    const std::string scene = New<DataWorld>(world, index, 0, false)->DataStage()->StagePrefab();
    EXPECT_NE(scene, std::exchange(before, scene)) << world << "-" << index;
  }
  // Guards against a loop that never ran, which would pass without comparing anything.
  EXPECT_FALSE(before.empty());
}

TEST(StageScenes, PropsAreSpreadInTurnAlongARimWithoutUsingTheBattlesDice) {
  TestGame game({.Start = Starts::Windows});
  auto fence = Node::Create("fence");
  SpreadAlongRim(*fence, {4, 2}).Vary = 0.2f;
  Node::Create("a", *fence);
  Node::Create("b", *fence);
  // A copy of the shared generator in its present state. If the spreading drew even one number
  // from the shared one, the two would no longer agree at the end.
  Random dice = Random::Shared();
  fence->SetActive(true);

  std::string names;
  std::vector<Vec3> places;
  for (auto& prop : fence->Children()) {
    names += prop->Name();
    places.push_back(prop->Position());
    EXPECT_TRUE(prop->IsActive());
  }
  EXPECT_EQ(names, "ababab");
  // The rim is 12 units long with a place every 2 units, which makes 6. They start half a step
  // from each corner: two on each long side and one on each short side.
  EXPECT_EQ(places, (std::vector<Vec3>{{-1, 0, 1}, {1, 0, 1}, {2, 0, 0}, {1, 0, -1}, {-1, 0, -1}, {-2, 0, 0}}));
  EXPECT_EQ(Random::Shared().Next(), dice.Next());
}

TEST(StageScenes, BlocksOfAWallMeetWhateverItsLength) {
  TestGame game({.Start = Starts::Windows});
  auto wall = Node::Create("wall");
  PropSpread& spread = SpreadAlongRim(*wall, {6.9f, 7.1f});
  spread.Aligned = true;
  Node::Create("block", *wall);
  wall->SetActive(true);

  auto blocks = wall->Children();
  ASSERT_EQ(blocks.size(), 14u);
  // The sides hold 3, 4, 3 and 4 blocks and so begin at 0, 3, 7 and 10. On the 6.9 side, blocks
  // meant for 2 units stand 2.3 apart and must be stretched by 1.15; on the 7.1 side they stand
  // 1.775 apart and must shrink to 0.8875.
  for (size_t i : {1, 4, 8, 11}) {  // the second of each side
    const float apart = Distance(blocks[i - 1]->Position(), blocks[i]->Position());
    EXPECT_NEAR(blocks[i]->LocalScale().x * spread.Spacing, apart, 1e-4f) << i;
  }
}

/*
 * Asks a grid component for ways from coroutines and checks in which frame, in which order and on
 * which graph the answers come. A request is only queued when it is made; the frames that the
 * tests run serve it, so nothing may arrive before the first one. The newest stage is the active
 * one, and destroying it fails the waits on it and hands the role back to the older stage.
 */
#include "engine/path/PathGrid.h"

#include "engine/scene/SceneFixture.h"

namespace {
/// A stage of 20 × 20 nodes with a wall along x = 0.5 that ends at z = 5; big bodies don't fit past it.
Handle<PathGrid> MakeStage() {
  auto grid = Node::Create("Stage")->Add<PathGrid>();
  grid->Scan([](PathNode& node, float radius) {
    bool isWall = node.Position.x == 0.5f && node.Position.z < 5;
    // A radius of 0.5 or more blocks all nodes from z = 5 on, which closes the only gap beside the
    // wall.
    node.Walkable = !isWall && (radius < 0.5f || node.Position.z < 5);
    node.Tag = 1;
  });
  return grid;
}
}  // namespace

struct PathGridTest : SceneTest {};

TEST_F(PathGridTest, SearchesOnTheNamedGraphInALaterFrame) {
  auto grid = MakeStage();
  EXPECT_EQ(grid->Graphs()[0].Nodes()[0].Position, Vec3(-9.5f, 0, -9.5f));
  EXPECT_EQ(grid->Graphs()[0].Name(), "Default");

  Vec3 from(-2.5f, 0, 0.5f), to(3.5f, 0, 0.5f);
  std::vector<std::pair<std::string, List<Vec3>>> ways;
  for (const char* graph : {"Default", "Four", "Large"}) {
    ::Run([&, graph]() -> Task<> {
      auto way = co_await grid->FindPathAsync(from, to, graph);
      ways.emplace_back(graph, way);
      // The last of the three asks again from within its own continuation, and that answer must
      // wait for the second frame.
      if (ways.size() == 3) ways.emplace_back("again", co_await grid->FindPathAsync(from, to));
    }).Forget();
  }
  auto unwanted = grid->FindPathAsync(from, to);
  unwanted.Cancel();

  EXPECT_TRUE(ways.empty());
  Frames(1);
  ASSERT_EQ(ways.size(), 3);
  EXPECT_EQ(ways[0].second.Last(), to);
  // The first and the last leg are left out; those between must run along one axis.
  for (size_t i = 2; i + 1 < ways[1].second.size(); ++i) {
    Vec3 step = ways[1].second[i] - ways[1].second[i - 1];
    EXPECT_TRUE(step.x == 0 || step.z == 0);
  }
  EXPECT_LT(ways[2].second.Last().x, 0) << "as far as the wall that a big body can't pass";
  Frames(1);
  EXPECT_EQ(ways.size(), 4);
}

TEST_F(PathGridTest, ACrowdThatAsksAtOnceIsServedInOrderOverSomeFrames) {
  auto grid = MakeStage();
  std::vector<int> served;
  for (int i = 0; i < 200; ++i) {
    ::Run([&, i]() -> Task<> {
      (void)co_await grid->FindPathAsync({-2.5f, 0, 0.5f}, {3.5f, 0, 0.5f});
      served.push_back(i);
    }).Forget();
  }
  Frames(1);
  EXPECT_LT(served.size(), 200);
  Frames(9);
  ASSERT_EQ(served.size(), 200);
  // The numbers are noted as the answers arrive, so sorted means served in the order of asking.
  EXPECT_TRUE(std::ranges::is_sorted(served));
}

TEST_F(PathGridTest, WaitsEndWithTheirStageAndTheOtherStageIsActiveAgain) {
  EXPECT_FALSE(PathGrid::Active());
  auto old = MakeStage(), grid = MakeStage();
  EXPECT_EQ(PathGrid::Active(), grid);
  auto task = ::Run([&]() -> Task<> { (void)co_await grid->FindPathAsync({0, 0, 0}, {3, 0, 0}); });
  grid->GetNode().Destroy();
  EXPECT_EQ(PathGrid::Active(), old);
  Frames(2);
  EXPECT_TRUE(task.HasFailed());
  EXPECT_TRUE(errors.empty());
}

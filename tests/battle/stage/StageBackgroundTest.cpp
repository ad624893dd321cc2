/*
 * Checks how a stage is read from its scene: the start, the monster markers, the walkable field
 * with its bounds, and the choice of a place for each wave. The fixture builds a bare scene from
 * Mark and Block; Create then reads it, so everything has to stand before that call.
 */
#include <set>

#include "battle/stage/BareStage.h"

using StageBackground = BareStage;

TEST_F(StageBackground, ReadsTheActiveMarkersOfTheLevelTilesAndSwitchesThemOff) {
  Mark({5.5, 0, 5.5});
  // The first marker was set before this root and doesn't count, nor do the inactive ones. The
  // remaining one is moved to the ground and the middle of its cell, while the start keeps its
  // exact place.
  root = Node::Create("[LevelTiles]");
  Mark<StageComponentPlayerPosition>({9, 0, 9})->SetActive(false);
  auto start = Mark<StageComponentPlayerPosition>({1.2, 0, -3});
  Mark({7.5, 0, 7.5})->SetActive(false);
  auto marker = Mark({2.3, 4, 6.6});
  Create();

  EXPECT_EQ(stage->WorldRoot(), root);
  EXPECT_EQ(stage->StartPosition(), Vec3(1.2, 0, -3));
  ASSERT_EQ(stage->MonsterPositions().size(), 1);
  EXPECT_EQ(marker->Position(), Vec3(2.5, 0, 6.5));
  EXPECT_FALSE(start->IsActive() || marker->IsActive());
  for (int wave : {0, 1, 7}) EXPECT_EQ(stage->GetWavePosition(wave), marker->Position());
}

TEST_F(StageBackground, TheFieldIsWhatCanBeWalkedToFromTheStart) {
  // The wall covers x 3 to 4 and the unwalkable strip z -7 to -6, so the field ends at 3 and -6.
  // Markers that can't be reached move to the nearest cell that can. The bounds for missiles are
  // wider by 7.5 on every side but keep their height.
  Block({3.5, 0, 0}, {1, 4, 30}, "Wall");
  Block({0, 0, -6.5}, {30, 4, 1}, "Unwalkable");
  Block({-4.5, 0, 4.5}, {1, 4, 1}, "Obstacle");
  auto behindWall = Mark({8.5, 0, 1.5}), inRock = Mark({-4.4, 0, 4.5});
  Create();

  EXPECT_EQ(stage->StartPosition(), Vec3(0));
  EXPECT_EQ(behindWall->Position(), Vec3(2.5, 0, 1.5));
  EXPECT_EQ(inRock->Position(), Vec3(-3.5, 0, 4.5));
  for (auto& graph : grid->Graphs()) EXPECT_FALSE(graph.Nearest({7, 0, 0}).Node->Walkable) << graph.Name();

  EXPECT_EQ(stage->WorldCorner(), (std::array<Vec3, 4>{{{-10, 0, 10}, {-10, 0, -6}, {3, 0, 10}, {3, 0, -6}}}));
  EXPECT_EQ(stage->WorldBound().Min, Vec3(-10, -1, -6));
  EXPECT_EQ(stage->WorldBound().Max, Vec3(3, 100, 10));
  EXPECT_EQ(stage->WorldBoundForMissile().Min, Vec3(-17.5, -1, -13.5));
  EXPECT_EQ(stage->WorldBoundForMissile().Max, Vec3(10.5, 100, 17.5));
}

TEST_F(StageBackground, WavesInTurnGoThereAndBackAgain) {
  for (float x : {0.5f, 1.5f, 2.5f, 3.5f}) Mark({x, 0, 0.5});
  Create();
  std::vector<int> order;
  for (int wave = 0; wave < 9; ++wave) order.push_back(int(stage->GetWavePosition(wave).x));
  // With four markers the order repeats every 6 waves: 0 1 2 3 2 1, and the places at the ends
  // aren't used twice running.
  EXPECT_EQ(order, (std::vector{0, 1, 2, 3, 2, 1, 0, 1, 2}));
}

TEST_F(StageBackground, RandomWavesKeepAwayFromThePlayerAndNeverRepeatAPlace) {
  for (float x : {-7.5f, 0.5f, 7.5f}) Mark({x, 0, 0.5});
  Create();
  const std::set<float> all{-7.5, 0.5, 7.5};
  // Two markers are far; one is, since exactly 7 isn't far; and with the player high up, all are.
  for (auto [hero, expected] : {std::pair{Vec3(-7.5, 0, 0.5), std::set<float>{0.5, 7.5}},
                                {{0.5, 0, 0.5}, all},
                                {{0, 0, 0.5}, {-7.5, 7.5}},
                                {{0, 8, 0.5}, all}}) {
    std::set<float> picked;
    // This is no marker's x, so the first comparison can't fail. The hundred waves are there to
    // make sure that every permitted place turns up.
    float last = 99;
    for (int wave = 0; wave < 100; ++wave) {
      const float x = stage->GetWavePosition(hero).x;
      EXPECT_NE(x, std::exchange(last, x));
      picked.insert(x);
    }
    EXPECT_EQ(picked, expected) << hero.x;
  }
}

TEST_F(StageBackground, RandomWavesComeFromBeyondTheMiddle) {
  for (Vec3 corner : {Vec3(-4.5, 0, 8.5), {4.5, 0, 8.5}, {-4.5, 0, -8.5}, {4.5, 0, -8.5}}) Mark(corner);
  Create();
  for (float side : {-7.0f, 7.0f}) {
    for (int wave = 0; wave < 20; ++wave) EXPECT_LT(stage->GetWavePosition(Vec3(0, 0, side)).z * side, 0);
  }
}

TEST_F(StageBackground, AStageThatCannotBePlayedSaysWhatItLacks) {
  auto expectLack = [&](std::string_view what) {
    try {
      Create();
      ADD_FAILURE() << "no error about " << what;
    } catch (const std::runtime_error& error) {
      EXPECT_TRUE(std::string_view(error.what()).contains(what)) << error.what();
    }
  };
  // The lacks pile up: the wall still covers the ground when the grid goes, and the grid is still
  // missing when the root goes. So the messages also fix the order in which Create checks.
  expectLack("monster marker");
  Mark({0, 0, 0});
  Block({0, 0, 0}, {30, 4, 30}, "Wall");
  expectLack("ground");
  grid->GetNode().Destroy();
  expectLack("path grid");
  root->Destroy();
  expectLack("StageRoot");
}

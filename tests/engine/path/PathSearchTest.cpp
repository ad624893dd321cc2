/*
 * Checks the path search in two ways: against a plain search on random maps, and against expected
 * points on small drawn maps. The random test compares lengths with the plain cost and samples
 * each leg for blocked nodes, since a way may leave the grid lines and can't be compared node by
 * node. The drawn maps pin down the special cases, such as goals out of reach, starts inside walls
 * and tags. Nodes lie 1 apart from the origin, so a position is also a column and a row.
 */
#include "engine/path/PathSearch.h"

#include <gtest/gtest.h>

#include <queue>
#include <random>

#include "engine/path/PathMap.h"

namespace {
/// Nodes as drawn, with the first row at the largest z: '#' is blocked, digits are tags, '.' is tag 1.
PathGraph Draw(std::vector<std::string> rows, PathSteps steps = PathSteps::Eight) {
  PathGraph graph("Default", steps);
  int depth = int(rows.size());
  graph.Scan({0, 0, 0}, {int(rows[0].size()), depth}, 0.5f, [&](PathNode& node, float) {
    // The rows are drawn from the top, so the index is turned round: with 5 rows, z = 4 reads
    // rows[0].
    char drawn = rows[depth - 1 - int(node.Position.z)][int(node.Position.x)];
    node.Walkable = drawn != '#';
    node.Tag = drawn == '.' ? 1 : drawn - '0';
  });
  return graph;
}

PathGraph Scatter(std::mt19937& random, int size, float blocked, PathSteps steps) {
  PathGraph graph("Default", steps);
  graph.Scan({0, 0, 0}, {size, size}, 0.5f, [&](PathNode& node, float) {
    node.Walkable = std::uniform_real_distribution<float>()(random) >= blocked;
  });
  return graph;
}

bool TouchesBlocked(const PathGraph& graph, Vec3 from, Vec3 to) {
  // Slides a square of half width 0.4 along the leg. Along a row it stays within that row, as 0.4
  // is less than half a node. Halfway between (0, 0) and (1, 1) its corners reach (0.9, 0.1) and
  // (0.1, 0.9), so a slanted leg also needs both nodes beside it to be free.
  for (float part = 0; part <= 1; part += 0.02f) {
    Vec3 middle = Lerp(from, to, part);
    for (Vec3 side : {Vec3(-0.4f, 0, -0.4f), Vec3(0.4f, 0, -0.4f), Vec3(-0.4f, 0, 0.4f), Vec3(0.4f, 0, 0.4f)})
      if (!graph.Nearest(middle + side).Node->Walkable) return true;
  }
  return false;
}

float Length(const std::vector<Vec3>& points) {
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
  return length;
}

/// What the shortest way costs, by looking at every node; -1 where there is none.
int PlainCost(const PathGraph& graph, int from, int to) {
  std::vector<int> costs(graph.Nodes().size(), -1);
  std::priority_queue<std::pair<int, int>, std::vector<std::pair<int, int>>, std::greater<>> open;
  open.push({0, from});
  auto free = [&](int x, int z) {
    return x >= 0 && z >= 0 && x < graph.Width() && z < graph.Depth() && graph.Nodes()[z * graph.Width() + x].Walkable;
  };
  while (!open.empty()) {
    auto [cost, node] = open.top();
    open.pop();
    // A node may be queued several times. The cheapest entry comes out first and settles it; later
    // ones, including the step of a node onto itself, end here.
    if (costs[node] >= 0) continue;
    costs[node] = cost;
    int x = node % graph.Width(), z = node / graph.Width();
    for (int dx = -1; dx <= 1; ++dx)
      for (int dz = -1; dz <= 1; ++dz) {
        bool slanted = dx != 0 && dz != 0;
        if (slanted && graph.Steps() == PathSteps::Four) continue;
        // For a straight step the two side checks repeat the target or the current node. For a
        // slanted one they are the two neighbours, so that no way cuts a blocked corner.
        if (free(x + dx, z + dz) && free(x + dx, z) && free(x, z + dz))
          open.push({cost + (slanted ? 1414 : 1000), node + dz * graph.Width() + dx});
      }
  }
  return costs[to];
}
}  // namespace

TEST(PathSearch, FindsShortestWaysPastAllObstacles) {
  std::mt19937 random(7);
  PathSearch search;
  for (PathSteps steps : {PathSteps::Eight, PathSteps::Four})
    for (int round = 0; round < 60; ++round) {
      // The maps grow from 5 to 34 nodes a side while the blocked share rises from 0.1 to nearly
      // 0.4, so later rounds have more goals that can't be reached.
      PathGraph graph = Scatter(random, 5 + round / 2, 0.1f + 0.005f * float(round), steps);
      auto nodes = graph.Nodes();
      for (int trial = 0; trial < 20; ++trial) {
        int from = int(random() % nodes.size()), to = int(random() % nodes.size());
        if (!nodes[from].Walkable || !nodes[to].Walkable) continue;
        int cost = PlainCost(graph, from, to);
        auto points = search.FindPath(graph, nodes[from].Position, nodes[to].Position);

        EXPECT_EQ(points.front(), nodes[from].Position);
        EXPECT_EQ(points.back() == nodes[to].Position, cost >= 0) << "a way ends at its goal if anything leads there";
        for (size_t i = 1; i < points.size(); ++i) EXPECT_FALSE(TouchesBlocked(graph, points[i - 1], points[i]));
        // A way with eight steps may be shorter than the plain cost, as it may cut across nodes,
        // but not longer. The factor covers the rounding of a slanted step: 1.41421 / 1.414 is
        // about 1.00015.
        if (cost >= 0) EXPECT_LE(Length(points), float(cost) / 1000 * 1.0002f + 0.001f);
        // With four steps there are no shortcuts, so the length has to match exactly.
        if (cost >= 0 && steps == PathSteps::Four) EXPECT_FLOAT_EQ(Length(points), float(cost) / 1000);
      }
    }
}

TEST(PathSearch, WaysLeadAsCloseToTheirGoalAsTheyCan) {
  PathGraph graph = Draw({"..#.1",  //
                          "..#22", ".....", "###..", "..#.."});
  PathSearch search;
  struct Row {
    const char* what;
    Vec3 from, to;
    uint32_t tags;
    std::vector<Vec3> points;
  };
  for (const Row& row : std::initializer_list<Row>{
           {"straight where nothing stands", {0.2f, 0, 3.9f}, {1, 0, 2}, AllTags, {{0.2f, 0, 3.9f}, {1, 0, 2}}},
           {"around the wall", {1, 0, 4}, {3, 0, 4}, AllTags, {{1, 0, 4}, {1, 0, 2}, {3, 0, 2}, {3, 0, 4}}},
           {"to the border of what the tags admit", {1, 0, 2}, {3, 0, 4}, 1 << 1, {{1, 0, 2}, {3, 0, 2}}},
           {"from the ground, not from the air", {0, 5, 2}, {4, 1, 2}, AllTags, {{0, 0, 2}, {4, 0, 2}}},
           {"out of a wall", {1, 0, 1.2f}, {4, 0, 2}, AllTags, {{1, 0, 2}, {4, 0, 2}}},
           {"to an island", {0, 0, 2}, {0, 0, 0}, AllTags, {{0, 0, 2}}},
           {"to nowhere else", {3, 0, 2}, {3, 0, 2}, AllTags, {{3, 0, 2}}},
           {"no node at all", {3, 0, 2}, {1, 0, 2}, 1 << 9, {}},
       })
    EXPECT_EQ(search.FindPath(graph, row.from, row.to, row.tags), row.points) << row.what;
}

TEST(PathSearch, ListsWhatCanBeReachedForACostInTheOrderOfCost) {
  PathGraph graph = Draw({".....",  //
                          ".#...", ".....", "....."});
  // The start falls to node (0, 1). Its free straight neighbours cost 1000, (1, 0) costs 1414, and
  // (2, 1) and (0, 3) cost exactly 2000, which still counts. (2, 0) would cost 2414. In the
  // expected list equal costs come by rising z.
  auto reached = graph.Reachable({0.3f, 1, 1.2f}, 2000);
  std::vector<Vec3> positions;
  for (const PathNode* node : reached) positions.push_back(node->Position);
  std::vector<Vec3> expected{{0, 0, 1}, {0, 0, 0}, {1, 0, 1}, {0, 0, 2}, {1, 0, 0}, {2, 0, 1}, {0, 0, 3}};
  EXPECT_EQ(positions, expected);
  EXPECT_TRUE(Draw({"#"}).Reachable({0, 0, 0}, 5000).empty());
}

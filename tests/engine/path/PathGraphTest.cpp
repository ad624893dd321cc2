/*
 * Scans small path graphs with a callback that marks and tags the nodes, then checks what the
 * nearest-node queries answer. The same row of nodes with a blocked gap serves both tests. Queries
 * go by the last scan, so a second scan has to change their answers.
 */
#include "engine/path/PathGraph.h"

#include <gtest/gtest.h>

namespace {
PathGraph Corridor() {
  // Along x: free 0 to 3 with tag 1, blocked 4 to 6, free 7 and 8 with tag 2.
  PathGraph graph("Default", PathSteps::Eight);
  graph.Scan({10, 0, 10}, {9, 1}, 0.3f, [](PathNode& node, float radius) {
    float x = node.Position.x - 10;
    node.Walkable = x < 4 || x > 6;
    node.Tag = x < 4 ? 1 : 2;
    EXPECT_EQ(radius, 0.3f);
  });
  return graph;
}
}  // namespace

TEST(PathGraph, FindsTheNearestNodeWithAndWithoutConditions) {
  PathGraph graph = Corridor();
  EXPECT_FALSE(graph.Nearest({15.6f, 0, 10}).Node->Walkable);
  EXPECT_EQ(graph.Nearest({12.2f, 3, 10.1f}).Position, Vec3(12.2f, 0, 10.1f));

  struct Row {
    float x;
    uint32_t tags;
    float node, position;
  };
  // From 15.6, node 17 is 1.4 away and node 13 is 2.6, so 17 wins unless the tags rule it out. The
  // position lies 0.2 from the node's middle, on the side of the query.
  for (Row row : {Row{15.6f, AllTags, 17, 16.8f},
                  {15.6f, 1 << 1, 13, 13.2f},
                  {-90, AllTags, 10, 9.8f},
                  {90, 1 << 1, 13, 13.2f},
                  {12.4f, 1 << 2, 17, 16.8f}}) {
    PathSpot spot = graph.NearestWalkable({row.x, 0, 10}, row.tags);
    EXPECT_EQ(spot.Node->Position.x, row.node);
    EXPECT_NEAR(spot.Position.x, row.position, 0.001f);
  }
  EXPECT_FALSE(graph.NearestWalkable({12, 0, 10}, 1 << 5));
  EXPECT_FALSE(PathGraph("Four", PathSteps::Four).Nearest({0, 0, 0}));
}

TEST(PathGraph, AScanReplacesWhatSearchesKnow) {
  PathGraph graph = Corridor();
  // Node 17 is 1.8 away and node 13 is 2.2.
  EXPECT_EQ(graph.NearestWalkable({15.2f, 0, 10}).Node->Position.x, 17);
  graph.Scan({10, 0, 10}, {9, 1}, 0.3f, [](PathNode&, float) {});
  EXPECT_EQ(graph.NearestWalkable({15.2f, 0, 10}).Node->Position.x, 15);
}

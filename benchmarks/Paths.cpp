/*
 * Measures path searches over a grid with blocked nodes and prints the median of 21 rounds.
 */
#include <cstdio>
#include <random>
#include <vector>

#include "Timing.h"
#include "engine/path/PathSearch.h"

/// 500 searches between random points of a field of 100 × 100 nodes, one in five of them blocked.
void BenchPaths() {
  constexpr int size = 100, searches = 500, rounds = 21;
  // A fixed seed gives the same field and the same ends in each run.
  std::mt19937 random(1);
  auto draw = [&](float to) { return std::uniform_real_distribution<float>(0, to)(random); };

  PathGraph graph("Default", PathSteps::Eight);
  graph.Scan({0, 0, 0}, {size, size}, 0.3f, [&](PathNode& node, float) { node.Walkable = draw(1) > 0.2f; });

  PathSearch search;
  Timings times;
  for (int round = 0; round < rounds; ++round) {
    // Drawn before the clock starts, with coordinates from 0 to 99, inside the grid.
    std::vector<std::pair<Vec3, Vec3>> ends(searches);
    for (auto& [from, to] : ends) from = {draw(size - 1), 0, draw(size - 1)}, to = {draw(size - 1), 0, draw(size - 1)};
    times.Time([&] {
      for (auto& [from, to] : ends) (void)search.FindPath(graph, from, to);
    });
  }
  std::printf("ms: %.2f\n", times.Median());
}

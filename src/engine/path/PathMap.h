#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/path/PathGraph.h"

/// The nodes of a graph that one set of tags admits, prepared for searches.
///
/// Searches use jump points: of all shortest ways that differ only in the order of their steps, they follow the one
/// that takes its slanted steps first, so that only the nodes at a wall's end matter. How far it is from each node to
/// the next of these is worked out here once, and a search then leaps from wall to wall. On a graph with four
/// directions the steps along z play the part of the slanted ones.
///
/// How far each node is from a few landmarks is known as well: it tells a search how long the way to its goal must be.
class PathMap {
public:
  enum Direction : uint8_t { East, North, West, South, NorthEast, NorthWest, SouthWest, SouthEast, Directions };
  static constexpr std::array<Int2, Directions> Offsets{
      {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}}};

  struct Reached {
    int Node, Cost;
  };

  PathMap(const PathGraph& graph, uint32_t tags);

  /// What a step costs: 1000 for each unit of length.
  static int StepCost(int direction) { return direction >= NorthEast ? 1414 : 1000; }
  /// What a way between two nodes of a region costs at least. `offset` leads from one to the other.
  int LeastCost(int from, int to, Int2 offset) const;
  /// The nodes that can be reached for a cost, cheapest first.
  std::vector<Reached> FindReachable(int start, int maxCost) const;

  /// Steps from the node to the next jump point in that direction; without one, minus the steps that can be made.
  int Jump(int node, int direction) const { return _ways[node].Jumps[direction]; }
  /// The directions, as bits, in which a shortest way can go on that came to the node by steps of the given one.
  unsigned Onward(int node, int arrival) const { return _ways[node].Onward[arrival]; }
  bool IsSlanted(int direction) const { return direction >= NorthEast || (_steps == PathSteps::Four && direction % 2); }

  /// Nodes of the same region can reach each other; 0 stands for blocked.
  int Region(int node) const { return _regions[node]; }
  /// The closest admitted node, of the given region where it isn't 0.
  PathSpot Nearest(Vec3 point, int region = 0) const;
  /// Whether a body as wide as a node can go straight from one point to the other.
  bool IsStraightFree(Vec3 from, Vec3 to) const;

private:
  struct Ways {
    std::array<int16_t, Directions> Jumps{};
    std::array<uint8_t, Directions> Onward{};
  };

  bool IsFree(int x, int z) const;
  bool CanStep(int x, int z, int direction) const;
  void FindRegions();
  void FindOnward(int x, int z);
  void FindJumps(int direction);
  void MeasureFromLandmarks();

  /// Around the border, in halves of the grid.
  static constexpr std::array<Int2, 8> Landmarks{{{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}}};

  PathSteps _steps;
  int _width, _depth;
  float _radius;
  std::span<const PathNode> _nodes;
  std::vector<int> _regions;
  std::vector<int> _blockedBefore;  // How many nodes before a node are blocked; one entry more than nodes.
  std::vector<Ways> _ways;
  std::vector<std::array<int, Landmarks.size()>> _landmarkCosts;
};

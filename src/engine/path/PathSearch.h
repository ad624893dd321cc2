#pragma once
#include <cstdint>
#include <vector>

#include "engine/path/PathGraph.h"

/// Finds ways over path graphs. It keeps its working memory from one search to the next, so a program needs one.
class PathSearch {
public:
  /// The points of a shortest way along the ground, from corner to corner, without repeated ones; empty where there is
  /// no walkable node. The way starts and ends at the given points or, where these are blocked or out of reach, at the
  /// closest points that can be reached from the start. On a graph with eight directions it runs straight in any
  /// direction where nothing is in the way.
  [[nodiscard]] std::vector<Vec3> FindPath(const PathGraph& graph, Vec3 from, Vec3 to, uint32_t tags = AllTags);

private:
  struct Visit {
    int Cost = 0;
    int From = -1;
    uint16_t Search = 0;  // The search that came here last; the rest is old news in any other.
    uint8_t Onward = 0;
    bool Done = false;
  };
  struct Open {
    uint64_t Order;  // By what a way through the node costs at least, then by how much of that is still to go.
    int Node, Cost;
  };

  void Begin(size_t nodes);
  /// Notes the best way to a node so far.
  void Reach(int node, int from, int cost, int rest, unsigned onward);
  /// The open node with the smallest total, or -1.
  int TakeNext();

  std::vector<Visit> _visits;
  std::vector<Open> _open;
  uint16_t _search = 0;
};

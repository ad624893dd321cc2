#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Vector.h"

class PathMap;

/// A square of the ground, one unit wide. The position is its centre.
struct PathNode {
  Vec3 Position{0, 0, 0};
  bool Walkable = true;
  uint8_t Tag = 0;  ///< 0 to 31; what the tags mean is up to the content.
};

/// A place on a graph, on the ground: the asked point itself where it lies on the node's square, else the closest point
/// at which a body of the graph's size stands within the square.
struct PathSpot {
  const PathNode* Node = nullptr;
  Vec3 Position{0, 0, 0};

  PathSpot() = default;
  PathSpot(const PathNode& node, Vec3 point, float radius);
  explicit operator bool() const { return Node; }
};

/// How a character may step from node to node. Diagonal steps never cut the corner of a blocked node.
enum class PathSteps { Eight, Four };

/// A set of tags: bit n admits nodes of tag n.
inline constexpr uint32_t AllTags = ~0u;

/// A grid of nodes over the flat ground that characters of one size walk on. It is empty until its first scan. Pointers
/// to nodes and everything derived from them hold until the next one.
class PathGraph {
public:
  /// Sets `Walkable` and `Tag` of a node for a body of the given radius that stands on the node's position.
  using Probe = std::function<void(PathNode& node, float radius)>;

  PathGraph(std::string name, PathSteps steps);
  ~PathGraph();
  PathGraph(PathGraph&&) noexcept;

  const std::string& Name() const { return _name; }
  PathSteps Steps() const { return _steps; }
  float Radius() const { return _radius; }

  /// Lays `size` nodes along x and z, the first at `corner`, and asks the probe about each for bodies of this radius.
  void Scan(Vec3 corner, Int2 size, float radius, const Probe& probe);

  int Width() const { return _width; }
  int Depth() const { return _depth; }
  /// Row by row along x, from the smallest z on.
  std::span<const PathNode> Nodes() const { return _nodes; }

  /// The closest node, walkable or not; none on an empty graph.
  PathSpot Nearest(Vec3 point) const;
  /// The closest walkable node with one of the tags; none where there is no such node.
  PathSpot NearestWalkable(Vec3 point, uint32_t tags = AllTags) const;
  /// The nodes that cost at most `maxCost` to reach from the walkable node closest to a point, cheapest first. A step
  /// costs 1000, a slanted one 1414.
  std::vector<const PathNode*> Reachable(Vec3 from, int maxCost, uint32_t tags = AllTags) const;

  /// What searches need to know about the nodes with these tags; worked out at the first call after a scan.
  const PathMap& Map(uint32_t tags) const;

private:
  std::string _name;
  PathSteps _steps;
  float _radius = 0;
  int _width = 0, _depth = 0;
  std::vector<PathNode> _nodes;
  mutable std::vector<std::pair<uint32_t, std::unique_ptr<PathMap>>> _maps;
};

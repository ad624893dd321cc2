/*
 * Keeps a grid of ground nodes, has a probe fill it in and finds the node or spot nearest to a
 * point. Nodes lie one unit apart, row by row, so index and position follow from each other. What
 * depends on tags is left to a PathMap, built when its tags are first asked for. That happens
 * within const methods, so two threads must not question one graph at once.
 */
#include "engine/path/PathGraph.h"

#include <algorithm>
#include <cmath>

#include "engine/path/PathMap.h"

PathSpot::PathSpot(const PathNode& node, Vec3 point, float radius) : Node(&node), Position(node.Position) {
  constexpr float border = 0.5001f;  // A point on the border may be rounded to either side.
  Vec3 offset = point - node.Position;
  bool isInside = std::abs(offset.x) <= border && std::abs(offset.z) <= border;
  // From outside the square, a body of radius 0.3 gets as far as 0.2 from the centre; one of 0.9
  // stays at the centre.
  float room = isInside ? border : std::max(0.5f - radius, 0.0f);
  Position += Vec3(std::clamp(offset.x, -room, room), 0, std::clamp(offset.z, -room, room));
}

PathGraph::PathGraph(std::string name, PathSteps steps) : _name(std::move(name)), _steps(steps) {}
PathGraph::~PathGraph() = default;
PathGraph::PathGraph(PathGraph&&) noexcept = default;

void PathGraph::Scan(Vec3 corner, Int2 size, float radius, const Probe& probe) {
  // The maps refer to the nodes, so they go before these change.
  _maps.clear();
  _width = size.x;
  _depth = size.y;
  _radius = radius;
  _nodes.assign(size_t(_width) * _depth, {});
  for (int i = 0; i < int(_nodes.size()); ++i) {
    _nodes[i].Position = corner + Vec3(i % _width, 0, i / _width);
    probe(_nodes[i], _radius);
  }
}

PathSpot PathGraph::Nearest(Vec3 point) const {
  if (_nodes.empty()) return {};
  Vec3 offset = point - _nodes[0].Position;
  int x = int(std::clamp(std::round(offset.x), 0.0f, float(_width - 1)));
  int z = int(std::clamp(std::round(offset.z), 0.0f, float(_depth - 1)));
  const PathNode& node = _nodes[z * _width + x];
  return PathSpot(node, point, _radius);
}

PathSpot PathGraph::NearestWalkable(Vec3 point, uint32_t tags) const { return Map(tags).Nearest(point); }

std::vector<const PathNode*> PathGraph::Reachable(Vec3 from, int maxCost, uint32_t tags) const {
  std::vector<const PathNode*> nodes;
  if (PathSpot start = NearestWalkable(from, tags))
    for (auto reached : Map(tags).FindReachable(int(start.Node - _nodes.data()), maxCost))
      nodes.push_back(&_nodes[reached.Node]);
  return nodes;
}

const PathMap& PathGraph::Map(uint32_t tags) const {
  for (auto& [key, map] : _maps)
    if (key == tags) return *map;
  // The pointer keeps a returned map in place when the list grows.
  return *_maps.emplace_back(tags, std::make_unique<PathMap>(*this, tags)).second;
}

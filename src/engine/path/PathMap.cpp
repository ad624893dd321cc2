/*
 * Works out, for one graph and one set of tags, the tables that keep searches short. The
 * constructor fills them in a fixed order, as each step reads what earlier ones left: IsFree needs
 * the regions, the jumps need the onward directions, and the landmarks need the jumps. After that
 * the tables no longer change. The nodes still belong to the graph, so a map must not be used once
 * the graph is scanned again.
 */
#include "engine/path/PathMap.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <queue>

namespace {
// What a straight way keeps free on each side; more than that would not fit through a gap of one node.
constexpr float HalfBody = 0.45f;

constexpr int Turned(int direction, int quarters) { return (direction + quarters) % 4; }
constexpr unsigned Bit(int direction) { return 1u << direction; }
}  // namespace

PathMap::PathMap(const PathGraph& graph, uint32_t tags)
    : _steps(graph.Steps()),
      _width(graph.Width()),
      _depth(graph.Depth()),
      _radius(graph.Radius()),
      _nodes(graph.Nodes()) {
  _regions.resize(_nodes.size());
  _blockedBefore.resize(_nodes.size() + 1);
  _ways.resize(_nodes.size());
  for (size_t i = 0; i < _nodes.size(); ++i) {
    bool free = _nodes[i].Walkable && (tags >> _nodes[i].Tag & 1);
    // -1 marks a free node without a region yet; IsFree already counts it as free, which
    // FindRegions relies on.
    _regions[i] = free ? -1 : 0;
    // The count runs on over all rows. Blocked nodes between two columns of a row are then found
    // by one subtraction, as in IsStraightFree.
    _blockedBefore[i + 1] = _blockedBefore[i] + !free;
  }
  FindRegions();

  for (int z = 0; z < _depth; ++z)
    for (int x = 0; x < _width; ++x) FindOnward(x, z);
  int directions = _steps == PathSteps::Four ? 4 : Directions;
  for (bool slanted : {false, true})  // The slanted ones look at where the others lead.
    for (int direction = 0; direction < directions; ++direction)
      if (IsSlanted(direction) == slanted) FindJumps(direction);
  MeasureFromLandmarks();
}

bool PathMap::IsFree(int x, int z) const {
  return x >= 0 && z >= 0 && x < _width && z < _depth && _regions[z * _width + x] != 0;
}

// A slanted step needs both nodes beside it free as well. For a straight one, the extra checks
// fall on its target and its own node.
bool PathMap::CanStep(int x, int z, int direction) const {
  Int2 step = Offsets[direction];
  return IsFree(x + step.x, z + step.y) && IsFree(x + step.x, z) && IsFree(x, z + step.y);
}

void PathMap::FindRegions() {
  std::vector<int> open;
  int region = 0;
  for (int first = 0; first < int(_regions.size()); ++first) {
    if (_regions[first] >= 0) continue;
    _regions[first] = ++region;
    open.push_back(first);
    while (!open.empty()) {
      int node = open.back();
      open.pop_back();
      // Straight steps suffice: a slanted one needs the nodes beside it free, and these connect
      // its ends anyway.
      for (int direction = East; direction <= South; ++direction) {
        int x = node % _width + Offsets[direction].x, z = node / _width + Offsets[direction].y;
        if (!IsFree(x, z) || _regions[z * _width + x] > 0) continue;
        _regions[z * _width + x] = region;
        open.push_back(z * _width + x);
      }
    }
  }
}

void PathMap::FindOnward(int x, int z) {
  auto& onward = _ways[z * _width + x].Onward;
  for (int direction = 0; direction < Directions; ++direction) {
    onward[direction] = Bit(direction);
    if (direction >= NorthEast) {
      onward[direction] |= Bit(direction - NorthEast) | Bit(Turned(direction - NorthEast, 1));
    } else if (IsSlanted(direction)) {
      onward[direction] |= Bit(East) | Bit(West);
    } else {
      // Beside a wall's end the way may turn: from further back it couldn't.
      Int2 step = Offsets[direction];
      for (int side : {Turned(direction, 1), Turned(direction, 3)}) {
        Int2 aside = Offsets[side];
        // Going east, the way may turn north if (x, z + 1) is free and (x - 1, z + 1) is blocked.
        // Were the latter free, a way through it would be no longer.
        if (!IsFree(x + aside.x, z + aside.y) || IsFree(x + aside.x - step.x, z + aside.y - step.y)) continue;
        onward[direction] |= Bit(side);
        if (_steps == PathSteps::Eight)
          onward[direction] |= Bit(NorthEast + (side == Turned(direction, 1) ? direction : side));
      }
    }
  }
}

void PathMap::FindJumps(int direction) {
  Int2 step = Offsets[direction];
  auto leadsToJumpPoint = [&](const Ways& next) {
    // A straight run stops where FindOnward has added a turn, a slanted one where a straight run
    // leads on to a jump point. With four directions, north and south count as slanted and must
    // not look at themselves.
    if (!IsSlanted(direction)) return next.Onward[direction] != Bit(direction);
    for (int aside = East; aside <= South; ++aside)
      if (next.Onward[direction] & Bit(aside) && aside != direction && next.Jumps[aside] > 0) return true;
    return false;
  };

  // Against the direction, so that the node ahead is always done.
  for (int row = 0; row < _depth; ++row) {
    int z = step.y > 0 ? _depth - 1 - row : row;
    for (int column = 0; column < _width; ++column) {
      int x = step.x > 0 ? _width - 1 - column : column;
      if (!IsFree(x, z) || !CanStep(x, z, direction)) continue;
      const Ways& next = _ways[(z + step.y) * _width + x + step.x];
      // Going back from a wall the numbers are 0, -1, -2; going back from a jump point they are 1,
      // 2, 3.
      int beyond = next.Jumps[direction], jump = beyond > 0 ? beyond + 1 : beyond - 1;
      _ways[z * _width + x].Jumps[direction] = int16_t(leadsToJumpPoint(next) ? 1 : jump);
    }
  }
}

void PathMap::MeasureFromLandmarks() {
  _landmarkCosts.resize(_nodes.size());
  for (size_t landmark = 0; landmark < Landmarks.size(); ++landmark) {
    // With a width of 20, the halves 0, 1 and 2 give columns 0, 9 and 19.
    int x = Landmarks[landmark].x * (_width - 1) / 2, z = Landmarks[landmark].y * (_depth - 1) / 2;
    PathSpot corner = _nodes.empty() ? PathSpot() : Nearest(_nodes[z * _width + x].Position);
    if (!corner) return;
    // Nodes out of the landmark's reach keep a cost of 0. Within one region all do so together,
    // and the landmark then adds nothing to LeastCost.
    for (Reached reached : FindReachable(int(corner.Node - _nodes.data()), std::numeric_limits<int>::max()))
      _landmarkCosts[reached.Node][landmark] = reached.Cost;
  }
}

int PathMap::LeastCost(int from, int to, Int2 offset) const {
  // An offset of (3, 1) costs at least 2 * 1000 + 1414 = 3414 with eight directions, 4000 with
  // four.
  int x = std::abs(offset.x), z = std::abs(offset.y);
  int cost = _steps == PathSteps::Four ? (x + z) * StepCost(East)
                                       : std::abs(x - z) * StepCost(East) + std::min(x, z) * StepCost(NorthEast);
  // Ways cost the same in both directions, so nodes at 9000 and 4000 from a landmark are at least
  // 5000 apart. This holds only within a region.
  for (size_t i = 0; i < Landmarks.size(); ++i)
    cost = std::max(cost, std::abs(_landmarkCosts[from][i] - _landmarkCosts[to][i]));
  return cost;
}

std::vector<PathMap::Reached> PathMap::FindReachable(int start, int maxCost) const {
  std::vector<Reached> reached;
  std::vector<int> costs(_nodes.size(), -1);
  std::priority_queue<std::pair<int, int>, std::vector<std::pair<int, int>>, std::greater<>> open;
  if (maxCost >= 0) open.push({costs[start] = 0, start});
  while (!open.empty()) {
    auto [cost, node] = open.top();
    open.pop();
    if (cost != costs[node]) continue;
    reached.push_back({node, cost});
    for (int direction = 0; direction < Directions; ++direction) {
      // Jump is 0 just where no step can be made. The subtraction keeps the sum from overflowing
      // when maxCost is the largest int.
      if (Jump(node, direction) == 0 || StepCost(direction) > maxCost - cost) continue;
      int next = node + Offsets[direction].y * _width + Offsets[direction].x, nextCost = cost + StepCost(direction);
      if (costs[next] >= 0 && costs[next] <= nextCost) continue;
      open.push({costs[next] = nextCost, next});
    }
  }
  return reached;
}

PathSpot PathMap::Nearest(Vec3 point, int region) const {
  if (_nodes.empty()) return {};
  Vec3 offset = point - _nodes[0].Position;
  float gridX = std::clamp(offset.x, 0.0f, float(_width - 1)), gridZ = std::clamp(offset.z, 0.0f, float(_depth - 1));
  int x = int(std::round(gridX)), z = int(std::round(gridZ));
  float outside = std::hypot(offset.x - gridX, offset.z - gridZ);

  PathSpot best;
  float bestDistance = std::numeric_limits<float>::max();
  auto look = [&](int column, int row) {
    if (!IsFree(column, row)) return;
    int node = row * _width + column;
    if (region != 0 && _regions[node] != region) return;
    PathSpot spot(_nodes[node], point, _radius);
    float distance = DistanceXZ(spot.Position, point);
    if (distance >= bestDistance) return;
    best = spot;
    bestDistance = distance;
  };

  // Ring by ring around the point, until no further ring can be closer.
  for (int ring = 0; ring < std::max(_width, _depth); ++ring) {
    // The point is up to about half a node off the middle of the rings, and a spot as much off its
    // node's centre, so a ring is at least its number minus 1 away. Inside the grid, a best
    // distance of 0.7 still calls for ring 1, but not for ring 2.
    if (best && bestDistance <= std::hypot(outside, float(ring) - 1)) break;
    for (int i = -ring; i <= ring; ++i) {
      look(x + i, z - ring);
      look(x + i, z + ring);
      if (std::abs(i) == ring) continue;
      look(x - ring, z + i);
      look(x + ring, z + i);
    }
  }
  return best;
}

bool PathMap::IsStraightFree(Vec3 from, Vec3 to) const {
  from -= _nodes[0].Position;
  to -= _nodes[0].Position;
  if (from.z > to.z) std::swap(from, to);
  float slope = to.z > from.z ? (to.x - from.x) / (to.z - from.z) : 0;

  // At z = 2 the body touches row 2 only; at 2.1 it reaches up to 2.55 and touches row 3 too.
  // Leaving the grid counts as blocked.
  int first = int(std::round(from.z - HalfBody)), last = int(std::round(to.z + HalfBody));
  if (first < 0 || last >= _depth) return false;
  for (int row = first; row <= last; ++row) {
    // The part of the way whose body touches this row.
    float low = float(row) - 0.5f - HalfBody, high = float(row) + 0.5f + HalfBody;
    float x0 = low > from.z ? from.x + (low - from.z) * slope : from.x;
    float x1 = high < to.z ? from.x + (high - from.z) * slope : to.x;
    int left = int(std::round(std::min(x0, x1) - HalfBody)), right = int(std::round(std::max(x0, x1) + HalfBody));
    if (left < 0 || right >= _width) return false;
    if (_blockedBefore[row * _width + right + 1] != _blockedBefore[row * _width + left]) return false;
  }
  return true;
}

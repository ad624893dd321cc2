/*
 * Searches from jump point to jump point of a PathMap, the most promising first, then follows the
 * visits back from the goal and turns them into corner points. Begin gives each search a number,
 * Reach notes a visit and puts it on the heap, and TakeNext settles the next node. Visits outlive
 * a search but count only under its number, which saves clearing them. One object can't run two
 * searches at once.
 */
#include "engine/path/PathSearch.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/path/PathMap.h"

namespace {
constexpr auto IsLater = [](const auto& a, const auto& b) { return a.Order > b.Order; };

int Sign(int value) { return (value > 0) - (value < 0); }

// How many steps in a direction lead to the goal or, slanted, to where a straight way to it begins; 0 for none.
int StepsTowards(bool slanted, Int2 step, Int2 goal) {
  // With the goal at (5, 2), north-east leads 2 steps to where 3 steps east remain.
  if (slanted) {
    if (step.x == 0) return Sign(goal.y) == step.y ? std::abs(goal.y) : 0;
    return Sign(goal.x) == step.x && Sign(goal.y) == step.y ? std::min(std::abs(goal.x), std::abs(goal.y)) : 0;
  }
  if (step.x != 0) return goal.y == 0 && Sign(goal.x) == step.x ? std::abs(goal.x) : 0;
  return goal.x == 0 && Sign(goal.y) == step.y ? std::abs(goal.y) : 0;
}

// Leaves out the points that a body can pass by on a straight way.
void Straighten(const PathMap& map, std::vector<Vec3>& points) {
  // If A to C is free and A to D is blocked, the points A, B, C, D become A, C, D.
  size_t kept = 1;
  for (size_t i = 2; i < points.size(); ++i)
    if (!map.IsStraightFree(points[kept - 1], points[i])) points[kept++] = points[i - 1];
  if (points.size() > 1) points[kept++] = points.back();
  points.resize(kept);
}
}  // namespace

std::vector<Vec3> PathSearch::FindPath(const PathGraph& graph, Vec3 from, Vec3 to, uint32_t tags) {
  const PathMap& map = graph.Map(tags);
  const PathNode* first = graph.Nodes().data();
  const PathSpot startSpot = map.Nearest(from);
  if (!startSpot) return {};
  const int start = int(startSpot.Node - first), width = graph.Width();
  // The goal is taken from the start's region so that it can be reached; the loop below ends
  // nowhere else.
  const PathSpot goalSpot = map.Nearest(to, map.Region(start));
  const int goal = int(goalSpot.Node - first);
  const Int2 goalAt{goal % width, goal / width};

  Begin(graph.Nodes().size());
  Reach(start, -1, 0, 0, ~0u);
  for (int node = TakeNext(); node != goal; node = TakeNext()) {
    const Visit visit = _visits[node];
    const Int2 ahead = goalAt - Int2(node % width, node / width);
    for (unsigned onward = visit.Onward; onward != 0; onward &= onward - 1) {
      int direction = std::countr_zero(onward);
      int jump = map.Jump(node, direction);
      if (jump == 0) continue;
      Int2 step = PathMap::Offsets[direction];
      int steps = StepsTowards(map.IsSlanted(direction), step, ahead);
      // With a jump of -4, a stop after 3 steps is taken, but one after 6 lies beyond the last
      // possible step, and the direction is dropped. With a jump of 2, 6 steps become 2.
      if (steps == 0 || steps > std::abs(jump)) steps = jump;
      if (steps < 0) continue;

      int cost = visit.Cost + steps * PathMap::StepCost(direction);
      int next = node + steps * (step.y * width + step.x);
      if (_visits[next].Search == _search && _visits[next].Cost <= cost) continue;
      Reach(next, node, cost, map.LeastCost(next, goal, ahead - step * steps), map.Onward(next, direction));
    }
  }

  std::vector<Vec3> points{goalSpot.Position};
  Int2 lastStep{0, 0};
  for (int node = goal; node != start; node = _visits[node].From) {
    int back = _visits[node].From;
    // A leap may cover many nodes, so only its signs tell the direction. Nodes where that changes
    // become points.
    Int2 step{Sign(node % width - back % width), Sign(node / width - back / width)};
    if (node != goal && step != lastStep) points.push_back(first[node].Position);
    lastStep = step;
  }
  if (startSpot.Position != goalSpot.Position) points.push_back(startSpot.Position);
  std::reverse(points.begin(), points.end());
  if (graph.Steps() == PathSteps::Eight) Straighten(map, points);
  return points;
}

void PathSearch::Begin(size_t nodes) {
  if (_visits.size() < nodes) _visits.resize(nodes);
  if (++_search == 0) {  // The numbers begin anew, and old visits would look like those of this search.
    std::fill(_visits.begin(), _visits.end(), Visit());
    // 0 stays unused, as it marks a fresh Visit.
    _search = 1;
  }
  _open.clear();
}

void PathSearch::Reach(int node, int from, int cost, int rest, unsigned onward) {
  _visits[node] = {cost, from, _search, uint8_t(onward), false};
  // The total fills the upper half, so the rest decides only between equal totals: less to go
  // comes first.
  _open.push_back({uint64_t(cost + rest) << 32 | uint32_t(rest), node, cost});
  std::push_heap(_open.begin(), _open.end(), IsLater);
}

int PathSearch::TakeNext() {
  while (!_open.empty()) {
    std::pop_heap(_open.begin(), _open.end(), IsLater);
    Open next = _open.back();
    _open.pop_back();
    Visit& visit = _visits[next.Node];
    // Reach leaves older entries on the heap. After a node was reached for 5000 and then for 4000,
    // the first entry is dropped here.
    if (visit.Done || visit.Cost != next.Cost) continue;
    visit.Done = true;
    return next.Node;
  }
  return -1;
}
